#pragma once

#include "platform/Application.h"
#include "ui/DynamicBackgroundView.h"

#include <optional>

/// A window that opens over an application and closes when it loses the keyboard: the settings, the clipboard history.
/// It would be gone before a text could be pasted into it, so a chord is meant for that application.
class Popover : public DynamicBackgroundView
{
    Q_OBJECT

public:
    /// The one that has the keyboard. Null also while it has a question open.
    static Popover* inFront();

    /// Hides it, and returns the application over which it was opened.
    virtual std::optional<Application> stepAside() = 0;

protected:
    using DynamicBackgroundView::DynamicBackgroundView;
};
