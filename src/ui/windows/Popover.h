#pragma once

#include "platform/Application.h"
#include "ui/DynamicBackgroundView.h"

#include <optional>

/// A window that opens on top of an application, and closes when it loses the keyboard focus: the settings and the
/// clipboard history. It would be closed before text could be pasted into it, so shortcuts that paste text apply to the
/// application below it.
class Popover : public DynamicBackgroundView
{
    Q_OBJECT

public:
    /// The popover that has the keyboard focus. Null while it's asking a question.
    static Popover* inFront();

    /// Hides the popover, and returns the application that it was opened on top of.
    virtual std::optional<Application> moveAside() = 0;

protected:
    using DynamicBackgroundView::DynamicBackgroundView;
};
