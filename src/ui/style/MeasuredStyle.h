/*
 * Overrides the queries that Qt's widgets make before they're laid out or painted. The overrides
 * are `const` and the class has no fields, so an answer depends on the arguments, the theme, and
 * the base style.
 */
#pragma once

#include <QProxyStyle>

/// The sizes, positions, and behavior of Qt's own widgets. `Style` draws them.
class MeasuredStyle : public QProxyStyle
{
public:
    using QProxyStyle::QProxyStyle;

    int pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const override;
    int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                  QStyleHintReturn* answer) const override;
    QSize sizeFromContents(ContentsType type, const QStyleOption* option, const QSize& contents,
                           const QWidget* widget) const override;
    // Decides both where a part is and where it can be clicked.
    QRect subControlRect(ComplexControl control, const QStyleOptionComplex* option, SubControl part,
                         const QWidget* widget) const override;
    QRect subElementRect(SubElement element, const QStyleOption* option, const QWidget* widget) const override;
};
