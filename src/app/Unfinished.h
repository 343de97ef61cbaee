#pragma once

#include "base/Task.h"

#include <QStringList>

/// Stores what the user typed or asked for if Quorin quits before it's done, and tells them about it at the next start.
namespace Unfinished {
/// Saves what the user has typed in Quorin's windows. Call this before the windows close.
void saveUnsentTexts();
/// If typed text can't be saved and would be lost, asks the user whether to quit anyway. Returns false if they don't
/// want to quit yet.
Task<bool> mayQuit();
/// Saves the actions that would be cut off if Quorin quit now, and questions that might still lead to an action.
void saveActions(const QStringList& questions = {});
/// Tells the user what the last run didn't finish. Text that they hadn't sent goes into the clipboard history, where
/// requests already are.
Task<> tell();
} // namespace Unfinished
