#pragma once

#include "base/Task.h"
#include "platform/Application.h"

#include <optional>

class ClipboardHistoryWindow;

/// Opens the history's panel over an application, and pastes the chosen entry into it.
class ClipboardHistoryController
{
public:
    static ClipboardHistoryController& shared();

    void show(std::optional<Application> target);
    /// Shows it over the application in front, or hides it and gives that application the keyboard back.
    void toggle();

private:
    ClipboardHistoryWindow& window();
    void goBack();

    ClipboardHistoryWindow* m_window = nullptr; ///< made when it is first wanted
};
