#pragma once

#include <QStringList>

/// What a stack's own tool says of a project.
struct BuildResult
{
    enum class Outcome {
        passed,
        failed,
        notChecked, ///< this machine lacks the tool; `output` names it for the user
    };

    Outcome outcome = Outcome::passed;
    QStringList errors = {}; ///< one line each; a failed build may have none
    QString output = {};
};
