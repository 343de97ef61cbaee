/*
 * Puts a title and a subtitle at the top of a page, and keeps both labels so that a subclass can
 * reword them later.
 */
#include "wizard/pages/WizardStepView.h"

#include "ui/labels/Label.h"

#include <QVBoxLayout>

WizardStepView::WizardStepView(const QString& title, const QString& subtitle)
    : m_title(new Label(title, Theme::Text::title)),
      m_subtitle(new Label(subtitle, Theme::Text::body, Label::Tone::secondary))
{
    auto* heading = new QVBoxLayout;
    heading->setSpacing(Theme::step);
    heading->addWidget(m_title);
    heading->addWidget(m_subtitle);
    // Runs before any subclass constructor, so their fields end up below the heading.
    column().addLayout(heading);
}

void WizardStepView::setHeading(const QString& title, const QString& subtitle)
{
    m_title->setText(title);
    m_subtitle->setText(subtitle);
}
