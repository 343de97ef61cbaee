#pragma once

#include "base/Task.h"

#include <memory>
#include <optional>
#include <xcb/xcb.h>

struct Application;

/// KDE's editor is part of many programs.
bool hasKdeEditor(const Application& application);
/// Whether this code editor reports all that's selected in it, even with the keyboard.
bool reportsSelections(const Application& editor);
/// Whether the program goes on owning the primary selection after nothing is selected anymore, as Tk does. It then
/// doesn't report the next selection.
bool reportsOnlyFirstSelection(quint32 processId);
/// Whether the program contains Chromium, as Electron apps and Konqueror do. Chromium offers a selected password as the
/// primary selection.
bool isBuiltOnChromium(const Application& application);
/// Whether this is Firefox, Thunderbird, or a related program.
bool isBuiltOnFirefox(const Application& application);
/// Whether the program may have fields of Qt Quick, like many of KDE's programs.
bool isBuiltOnQtQuick(const Application& application);
/// Whether another program runs in a terminal inside this one.
bool hasTerminal(const Application& application);
/// Whether the user has typed anything in such a terminal. Geany always opens one.
bool mayUseTerminal(const Application& application);

/// Finds out whether a text is still selected in the active window. If nothing is selected, many editors copy the
/// caret's line, and some also move the caret to its start. So this class changes the selection by one character, and
/// then restores it.
class SelectionCheck
{
public:
    /// Presses these arrow keys while holding Shift. Returns what is selected then, or nothing if the program doesn't
    /// say. `before` is what was selected until now, because some programs report the old selection once more.
    using Step = std::function<Task<std::optional<QString>>(QList<xcb_keysym_t> directions, QString before)>;

    explicit SelectionCheck(Step step) : m_step(std::move(step)) {}

    Task<bool> isStillSelected(QString text);
    /// Like `isStillSelected`, if the selected text isn't known. The check makes the program report it again.
    Task<bool> isAnythingSelected();
    /// Like `isAnythingSelected`, for KDE's editor, which reports its selection when Shift is released. If nothing is
    /// selected, this check avoids selecting a letter, which the user could replace by typing.
    Task<bool> isAnythingSelectedInKdeEditor();
    /// Whether the program has just copied its selection, and not only the caret's line.
    Task<bool> isSelection(QString copied);

    /// Whether Quorin is changing the selection, and not the user.
    bool isStepping() const;
    /// The steps end when the result is destroyed.
    std::shared_ptr<void> beginSteps();

private:
    Step m_step;
    bool m_isStepping = false;
    std::chrono::steady_clock::time_point m_lastCheckEnd; ///< when the last check ended
};
