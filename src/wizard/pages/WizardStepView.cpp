#include "wizard/pages/WizardStepView.h"

#include "ui/Label.h"

#include <QVBoxLayout>

WizardStepView::WizardStepView(const QString& title, const QString& subtitle) : m_column(new QVBoxLayout(this))
{
    auto* heading = new QVBoxLayout;
    heading->setSpacing(Theme::step);
    heading->addWidget(new Label(title, Theme::Text::title));
    heading->addWidget(new Label(subtitle, Theme::Text::body, Label::Tone::secondary));
    m_column->setContentsMargins({});
    m_column->setSpacing(Theme::step * 5);
    m_column->addLayout(heading);
}

QWidget* WizardStepView::addField(const QString& name, QWidget* control, Qt::Alignment alignment)
{
    auto* label = new Label(name, Theme::Text::heading);
    label->setBuddy(control);
    auto* field = new QWidget;
    auto* lines = new QVBoxLayout(field);
    lines->setContentsMargins({});
    lines->setSpacing(Theme::step * 2);
    lines->addWidget(label);
    lines->addWidget(control, 1, alignment);
    m_column->addWidget(field);
    return field;
}
