#pragma once

#include <QColor>

/// A color with a light and a dark version. Converting it to a QColor picks the one for the current appearance, so keep
/// the DynamicColor, and only convert it while painting.
class DynamicColor
{
public:
    constexpr DynamicColor(QRgb light, QRgb dark, double opacity = 1) : DynamicColor(light, dark, opacity, opacity) {}
    constexpr DynamicColor(QRgb light, QRgb dark, double lightOpacity, double darkOpacity)
        : m_light(light), m_dark(dark), m_lightOpacity(lightOpacity), m_darkOpacity(darkOpacity)
    {
    }

    constexpr DynamicColor withOpacity(double opacity) const { return {m_light, m_dark, opacity}; }

    QColor light() const { return resolved(m_light, m_lightOpacity); }
    QColor dark() const { return resolved(m_dark, m_darkOpacity); }
    operator QColor() const;

private:
    static QColor resolved(QRgb face, double opacity)
    {
        QColor color = QColor::fromRgb(face);
        color.setAlphaF(float(opacity));
        return color;
    }

    QRgb m_light;
    QRgb m_dark;
    double m_lightOpacity;
    double m_darkOpacity;
};
