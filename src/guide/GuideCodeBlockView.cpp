/*
 * Puts a single monospaced label into a padded box. The label's text has to be selectable by
 * mouse, or readers couldn't mark the code to copy it.
 */
#include "guide/GuideCodeBlockView.h"

#include "ui/labels/Label.h"

#include <QVBoxLayout>

GuideCodeBlockView::GuideCodeBlockView(const QString& text)
    : DynamicBackgroundView(Theme::Color::window, Theme::controlRadius)
{
    auto* code = new Label(text, Theme::Text::monospaced);
    code->setTextInteractionFlags(Qt::TextSelectableByMouse);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(Theme::step * 3, Theme::step * 2, Theme::step * 3, Theme::step * 2);
    layout->addWidget(code);
}
