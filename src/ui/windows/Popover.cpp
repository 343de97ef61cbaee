/*
 * Looks up the active window among the application's own widgets, and accepts it only if it's a
 * visible popover without an open question.
 */
#include "ui/windows/Popover.h"

#include "platform/Workspace.h"
#include "ui/windows/QuestionWindow.h"

Popover* Popover::inFront()
{
    const std::optional<Application> front = Workspace::shared().frontmostApplication();
    // `QWidget::find` returns null for windows of other programs.
    auto* const popover = front ? qobject_cast<Popover*>(QWidget::find(front->window)) : nullptr;
    return popover && popover->isVisible() && !isAsking(*popover) ? popover : nullptr;
}
