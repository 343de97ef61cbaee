#pragma once

#include <optional>
#include <QStringList>

// Fences are the lines of three backquotes that models put around code. Code may hold some itself, as a script does
// that writes a README.
namespace CodeParserFences {
/// The lines of a reply, with fences that share a line with code on lines of their own.
QStringList lines(const QString& reply);

/// What stands in the first fenced block; nothing when no fence opens one.
std::optional<QStringList> firstBlock(const QStringList& lines);

/// Where the block that begins at `begin` ends: at the fence that closes it, else behind the last line.
qsizetype endOfBlock(const QStringList& lines, qsizetype begin = 0);

/// Where the block begins whose closing fence is the last line; behind that line when there is none.
qsizetype beginOfLastBlock(const QStringList& lines);
} // namespace CodeParserFences
