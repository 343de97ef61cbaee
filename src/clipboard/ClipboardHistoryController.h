#pragma once

#include "base/Task.h"
#include "platform/Application.h"

#include <optional>

class ClipboardHistoryWindow;

/// Opens the history's panel on top of an application, and pastes the chosen entry into that application.
class ClipboardHistoryController
{
public:
    static ClipboardHistoryController& shared();

    void show(std::optional<Application> target);
    /// Shows the panel on top of the active application, or hides it and returns the keyboard focus to that
    /// application.
    void toggle();

private:
    ClipboardHistoryWindow& window();
    void returnToTarget();

    ClipboardHistoryWindow* m_window = nullptr; ///< created on first use
};
