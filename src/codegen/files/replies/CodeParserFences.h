#pragma once

#include <QStringList>

// Fences are the lines of three backquotes that models put around code. Code may hold some itself, as a script does
// that writes a README.
namespace CodeParserFences {
/// The lines of a reply, with fences that share a line with code on lines of their own.
QStringList lines(const QString& reply);

bool isFence(const QString& line);

/// For each line whether it begins within a text that spans several: a string, a here-document, a comment.
QList<bool> linesInTexts(const QStringList& lines);

/// What stands in the fenced blocks. First come those that are tagged with the language of the file at `path`, and the
/// longer ones before the shorter. Patches aren't among them.
QList<QStringList> blocks(const QStringList& lines, const QString& path);
} // namespace CodeParserFences
