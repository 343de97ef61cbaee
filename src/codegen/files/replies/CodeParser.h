#pragma once

#include <QStringList>

/// Turns a model's reply into the text of one file. `patterns` are texts that mark a line as code of its language.
namespace CodeParser {
/// The code alone: without thoughts, fences, and the words before and after it. Empty when there is none.
QString cleanCodeResponse(const QString& reply, const QStringList& patterns);

/// The same for the rest of a file that was cut off: it may begin in the midst of a function, and its first line keeps
/// its indentation.
QString cleanContinuation(const QString& reply, const QStringList& patterns);

/// False for what can't be a file of any language: next to nothing, or the prompt in other words. Words that the
/// file held `before` are no echo of the prompt.
bool isValidCodeResponse(const QString& code, const QString& before = {});

/// False when the text looks as if the model had been cut off.
bool isCodeComplete(const QString& code);

/// The paths in the reply to a prompt for a file list: the first ten that differ in more than letter case. None of them
/// leads out of its folder.
QStringList parseFileList(const QString& reply);
} // namespace CodeParser
