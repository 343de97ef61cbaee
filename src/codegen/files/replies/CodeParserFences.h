#pragma once

#include <QStringList>

// Fences are the lines of three backquotes that models put around code. The code itself may contain some, such as a
// script that writes a README.
namespace CodeParserFences {
/// The lines of a reply. A fence that shares its line with code gets a line of its own.
QStringList lines(const QString& reply);

bool isFence(const QString& line);

/// For each line, whether it begins inside a multi-line string, a here-document, or a comment.
QList<bool> linesInTexts(const QStringList& lines);

/// The contents of the fenced blocks, except patches. Those tagged with the language of the file at `path` come first,
/// and longer ones before shorter ones.
QList<QStringList> blocks(const QStringList& lines, const QString& path);
} // namespace CodeParserFences
