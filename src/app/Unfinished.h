#pragma once

#include "base/Task.h"

#include <QStringList>

/// Stores what the user typed or asked for if Quorin quits before it's done, and tells them about it at the next start.
namespace Unfinished {
/// Keeps what the user is typing in Quorin's windows. Call this before the windows close.
void saveUnsentTexts();
/// Asks the user if typed words would be lost, because they can't be saved. Returns false if the user doesn't want to
/// quit yet.
Task<bool> mayQuit();
/// Keeps the actions that would be cut off if Quorin ended now, and questions that might still lead to one.
void saveActions(const QStringList& questions = {});
/// Tells the user what the last run didn't finish. Text that they hadn't sent goes into the clipboard history, where
/// requests already are.
Task<> tell();
} // namespace Unfinished
