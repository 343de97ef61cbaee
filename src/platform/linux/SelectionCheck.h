#pragma once

#include "base/Task.h"

#include <memory>
#include <optional>
#include <xcb/xcb.h>

struct Application;

/// KDE's editor is part of many programs.
bool hasKdeEditor(const Application& application);

/// Finds out whether a text is still selected in the active window. If nothing is selected, many editors copy the
/// caret's line, and some also move the caret to its start. So this changes the selection by one character, and then
/// takes that back.
class SelectionCheck
{
public:
    /// Presses these arrow keys while holding Shift. Returns what is selected then, or nothing if the program doesn't
    /// say. `before` is what was selected until now, because some programs report that once more.
    using Step = std::function<Task<std::optional<QString>>(QList<xcb_keysym_t> directions, QString before)>;

    explicit SelectionCheck(Step step) : m_step(std::move(step)) {}

    Task<bool> isStillSelected(QString text);
    /// Like `isStillSelected`, if it isn't known which text that would be. The program then reports it again.
    Task<bool> isAnythingSelected();
    /// The same for KDE's editor, which reports its selection when Shift is released. If nothing is selected, no letter
    /// is selected in the meantime that the user could replace by typing.
    Task<bool> isAnythingSelectedInKdeEditor();
    /// Whether the program has just copied its selection, and not only the caret's line.
    Task<bool> isSelection(QString copied);

    /// Whether Quorin is changing the selection, and not the user.
    bool isStepping() const;

private:
    /// The steps end when the result is destroyed.
    std::shared_ptr<void> beginSteps();

    Step m_step;
    bool m_isStepping = false;
    std::chrono::steady_clock::time_point m_stepped; ///< when the last check ended
};
