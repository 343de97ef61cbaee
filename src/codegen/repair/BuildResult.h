#pragma once

#include <QStringList>

struct BuildError
{
    QString file; ///< relative to the part's folder; empty if the tool doesn't name one
    QString line; ///< as the tool wrote it

    bool operator==(const BuildError&) const = default;
};

/// What a stack's own tool says about a project.
struct BuildResult
{
    /// From best to worst.
    enum class Outcome {
        passed,
        notChecked, ///< for example, if the tool isn't installed; `output` tells the user why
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
