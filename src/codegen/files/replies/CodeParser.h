#pragma once

#include <QStringList>

/// Turns a model's reply into the text of the file at `path`. `patterns` are line beginnings that mark code.
namespace CodeParser {
/// The parts of the reply that could be the file, most likely first, without reasoning, fences, and surrounding prose.
QStringList candidates(const QString& reply, const QStringList& patterns, const QString& path);

/// The most likely of the `candidates`. Empty if there are none.
QString cleanCodeResponse(const QString& reply, const QStringList& patterns, const QString& path);

/// The rest of a file that was cut off. It may begin inside a function, and its first line keeps its indentation.
QString cleanContinuation(const QString& reply, const QStringList& patterns, const QString& path);

/// False if the code can't be a file in any language: it's almost empty, a patch, or the prompt in other words, or it
/// only mentions parts that it should contain. Anything that was already in the file `before` is fine.
bool isValidCodeResponse(const QString& code, const QString& before = {});

/// Finds a comment that stands in for unchanged code, because models like to return only the functions they changed.
QString findOmission(const QString& code);

/// Finds a comment that a model left where code should be. `comment` is what comments begin with in this language.
QString placeholder(const QString& code, const QString& comment);

/// Whether a shell script calls the file it will be saved as, and so never ends.
bool callsItself(const QString& code, const QString& path);

/// False if the code looks cut off.
bool isCodeComplete(const QString& code);

/// The paths in a reply to a prompt for a file list: the first ten that differ in more than letter case. None of them
/// leads out of the folder.
QStringList parseFileList(const QString& reply);
} // namespace CodeParser
