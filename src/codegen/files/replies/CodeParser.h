#pragma once

#include <QStringList>

/// Turns a model's reply into the text of the file at `path`. `patterns` are texts that mark a line as code of its
/// language.
namespace CodeParser {
/// The texts in the reply that may be the file, the likeliest first: without thoughts, fences, and the words before and
/// after them.
QStringList candidates(const QString& reply, const QStringList& patterns, const QString& path);

/// The likeliest of the `candidates`. Empty when there is none.
QString cleanCodeResponse(const QString& reply, const QStringList& patterns, const QString& path);

/// The text in the reply that is the rest of a file that was cut off: it may begin in the midst of a function, and its
/// first line keeps its indentation.
QString cleanContinuation(const QString& reply, const QStringList& patterns, const QString& path);

/// False for what can't be a file of any language: next to nothing, a patch, the prompt in other words, or a file of
/// which some parts are only mentioned. What the file held `before` is no fault.
bool isValidCodeResponse(const QString& code, const QString& before = {});

/// A comment in place of code that stays the same: models like to give only the functions that they changed.
QString omission(const QString& code);

/// A comment that a model has left where code should stand; empty when there is none. `comment` begins one.
QString placeholder(const QString& code, const QString& comment);

/// Whether a shell script calls the file that it becomes, and so never ends.
bool callsItself(const QString& code, const QString& path);

/// False when the text looks as if the model had been cut off.
bool isCodeComplete(const QString& code);

/// The paths in the reply to a prompt for a file list: the first ten that differ in more than letter case. None of them
/// leads out of its folder.
QStringList parseFileList(const QString& reply);
} // namespace CodeParser
