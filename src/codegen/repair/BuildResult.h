#pragma once

#include <QStringList>

struct BuildError
{
    QString file; ///< relative to the folder of its part; empty when the tool names none
    QString line; ///< as the tool wrote it

    bool operator==(const BuildError&) const = default;
};

/// What a stack's own tool says of a project.
struct BuildResult
{
    /// From the best to the worst.
    enum class Outcome {
        passed,
        notChecked, ///< as on a machine without the tool; `output` tells the user why
        failed,
    };

    Outcome outcome = Outcome::passed;
    QList<BuildError> errors = {}; ///< a failed build may have none
    QString output = {};

    QStringList errorLines() const
    {
        QStringList lines;
        for (const BuildError& error : errors)
            lines << error.line;
        return lines;
    }
};
