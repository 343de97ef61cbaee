#pragma once

#include "codegen/request/GenerationOptions.h"

#include <optional>
#include <QStringList>
#include <utility>

/// What the user sees when a step begins.
struct StepTexts
{
    QString title;
    QString status;
    QString log;
};

/// What is planned between the requirements and the list of files.
enum class Planning {
    nothing,
    backend,   ///< a data model that the user approves, and an API if the stack asks for one
    mobileApp, ///< a data model and screens
};

/// What a run has to know about a stack, as plain data.
struct StackTraits
{
    QString name;                              ///< as people and prompts call it: "Bash Script"
    QString configuration;                     ///< what the user chose, for the log: "Bash"
    QString folder = {};                       ///< "backend", below the output folder; empty for that folder itself
    QString label = QStringLiteral("Project"); ///< what the log calls this part if the project has two: "Backend"
    QStringList codePatterns = {};             ///< line beginnings that mark code in a reply
    QStringList compiledFiles = {};            ///< added by `Stack::finish`; files in their way are renamed first
    bool changesManifests = false;             ///< whether its tools change manifests, as `go mod tidy` does
    std::pair<QString, QString> lock = {};     ///< a manifest, and the file that the installation derives from it
    QStringList sourceSuffixes = {};           ///< of files that the compiler picks up automatically, such as ".go"
    bool compilesAll = false;                  ///< also compiles sources left from earlier runs, so they're removed
    std::optional<StepTexts> finishing = {};   ///< announces `Stack::finish`
    bool repairsErrors = true;                 ///< otherwise, the part is checked once, and its errors are only logged
    Planning planning = Planning::nothing;
    QStringList takenNames = {};                 ///< can't be screen names, because their files declare or import them
    std::optional<WebTemplate> webTemplate = {}; ///< the data model needs its fields
    QString installCommand = {};                 ///< as the log calls it: "npm install"
    QString keptSuffix = QStringLiteral(".old"); ///< added to the name of a file in the way; the compiler ignores it
};
