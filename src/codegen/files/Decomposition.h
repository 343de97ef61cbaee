#pragma once

#include "codegen/files/FileSource.h"

#include <functional>

/// A file that a model writes piece by piece: first a skeleton, then one operation for each of its gaps. An operation
/// is asked for once. Its stand-in, where it has one, is working code, so the file doesn't count as failed.
struct Decomposition
{
    /// What the user is told.
    struct Texts
    {
        QStringList beginning;
        QString whole;           ///< the model wrote the file in place of its skeleton
        QString operation;       ///< %1 is its name
        QString completing = {}; ///< without it, a reply that was cut off isn't continued
        QString assembled;
    };

    QString description; ///< "route file"
    Texts texts;
    QString prompt;
    Skeleton skeleton;     ///< as the prompt shows it; the markers are `markerOf` the gaps' names
    QString wholeFileMark; ///< what a finished file holds: "module.exports"
    /// The code for the gap from a cleaned reply; nothing when the reply isn't this operation.
    std::function<std::optional<QString>(const Gap& gap, const QString& reply)> acceptOperation;
    /// Adds what the assembled text lacks; nothing when that can't be done.
    std::function<std::optional<QString>(QString text)> complete = [](QString text) { return text; };

    static QString markerOf(const QString& operation) { return QStringLiteral("__TODO_%1__").arg(operation); }
};
