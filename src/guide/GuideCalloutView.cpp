/*
 * Stacks the title, with a colon added and in the accent color, above the text, and pads both by
 * multiples of `Theme::step` in a borderless box.
 */
#include "guide/GuideCalloutView.h"

#include "ui/labels/Label.h"

#include <QVBoxLayout>

GuideCalloutView::GuideCalloutView(const QString& title, const QString& text)
    : DynamicBackgroundView(Theme::Color::accentSoft, Theme::controlRadius)
{
    setHasBorder(false);
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(Theme::step * 4, Theme::step * 3, Theme::step * 4, Theme::step * 3);
    column->setSpacing(Theme::step);
    column->addWidget(new Label(title + u':', Theme::Text::heading, Label::Tone::accent));
    column->addWidget(new Label(text));
}
