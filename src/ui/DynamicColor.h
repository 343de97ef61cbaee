#pragma once

#include <QColor>

/// A colour with a light and a dark face. Whoever draws with it gets the one that fits the current appearance, so keep
/// the DynamicColor and turn it into a QColor while painting.
class DynamicColor
{
public:
    constexpr DynamicColor(QRgb light, QRgb dark, double opacity = 1) : m_light(light), m_dark(dark), m_opacity(opacity)
    {
    }

    constexpr DynamicColor withOpacity(double opacity) const { return {m_light, m_dark, opacity}; }

    QColor light() const { return resolved(m_light); }
    QColor dark() const { return resolved(m_dark); }
    operator QColor() const;

private:
    QColor resolved(QRgb face) const
    {
        QColor color = QColor::fromRgb(face);
        color.setAlphaF(float(m_opacity));
        return color;
    }

    QRgb m_light;
    QRgb m_dark;
    double m_opacity;
};
