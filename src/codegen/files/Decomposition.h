#pragma once

#include "codegen/files/FileSource.h"

#include <functional>

/// A file that a model writes piece by piece: first a skeleton, then one operation for each gap. Each operation is
/// requested only once. If a gap's `defaultCode` replaces an operation, the file doesn't count as failed, because that
/// code works.
struct Decomposition
{
    /// Log lines for the user.
    struct Texts
    {
        QStringList beginning;
        QString whole;           ///< logged if the model wrote the whole file instead of a skeleton
        QString operation;       ///< %1 is the operation's name
        QString completing = {}; ///< logged before a reply that was cut off is continued; if empty, it isn't continued
        QString assembled;
    };

    QString description; ///< "route file"
    Texts texts;
    QString prompt;
    Skeleton skeleton;          ///< as the prompt shows it; the marker of each gap is `markerOf` its name
    QString completeFileMarker; ///< appears in every finished file: "module.exports"
    /// Extracts the code for the gap from a cleaned reply. Returns nothing if the reply isn't this operation.
    std::function<std::optional<QString>(const Gap& gap, const QString& reply)> acceptOperation;
    /// Adds what the assembled text still lacks. Returns nothing if the file can't be completed.
    std::function<std::optional<QString>(QString text)> complete = [](QString text) { return text; };

    static QString markerOf(const QString& operation) { return QStringLiteral("__TODO_%1__").arg(operation); }
};
