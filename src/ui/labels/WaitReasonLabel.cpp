#include "ui/labels/WaitReasonLabel.h"

#include "ui/labels/WaitReason.h"

#include <QEvent>

WaitReasonLabel::WaitReasonLabel(QWidget* spinner) : Label({}, Theme::Text::caption), m_spinner(spinner)
{
    if (spinner)
        spinner->installEventFilter(this);
    connect(&WaitReason::shared(), &WaitReason::changed, this, &WaitReasonLabel::update);
    setText(WaitReason::shared().text());
    if (!hasReason())
        hide(); // otherwise, don't call `show`: the label appears along with its window
}

bool WaitReasonLabel::hasReason() const
{
    return !text().isEmpty() && !(m_spinner && m_spinner->isHidden());
}

bool WaitReasonLabel::eventFilter(QObject*, QEvent* event)
{
    if (event->type() == QEvent::ShowToParent || event->type() == QEvent::HideToParent)
        update();
    return false;
}

void WaitReasonLabel::update()
{
    setText(WaitReason::shared().text());
    setVisible(hasReason());
}
