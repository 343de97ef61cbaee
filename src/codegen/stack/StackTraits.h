#pragma once

#include "codegen/request/GenerationOptions.h"

#include <optional>
#include <QStringList>
#include <utility>

/// What the user is told when a step begins.
struct StepTexts
{
    QString title;
    QString status;
    QString log;
};

/// What is settled between the requirements and the file plan.
enum class Planning {
    nothing,
    backend,   ///< a data model that the user approves, and an API where the stack asks for one
    mobileApp, ///< a data model and screens
};

/// What a run must know of a stack that is plain data.
struct StackTraits
{
    QString name;                              ///< as people and prompts call it: "Bash Script"
    QString configuration;                     ///< what the user chose, for the log: "Bash"
    QString folder = {};                       ///< below the output folder, "backend"; empty for that folder itself
    QString label = QStringLiteral("Project"); ///< what the log calls this part beside another: "Backend"
    QStringList codePatterns = {};             ///< beginnings that mark a line of a reply as code
    QStringList compiledFiles = {};            ///< that `Stack::finish` adds; what stands in their way is kept first
    std::pair<QString, QString> lock = {};     ///< a manifest, and the file that the installation derives from it
    QStringList sourceSuffixes = {};           ///< of files that the compiler takes unasked, as ".go"
    bool compilesAll = false;                  ///< also sources that only an earlier run wanted, which then go
    std::optional<StepTexts> finishing = {};   ///< announces `Stack::finish`
    bool isRepaired = true;                    ///< else it is checked once, and its errors are only told
    Planning planning = Planning::nothing;
    QStringList takenNames = {};                 ///< that no screen can have, since its file declares or imports them
    std::optional<WebTemplate> webTemplate = {}; ///< whose fields the data model must have
    QString installCommand = {};                 ///< as the log calls it: "npm install"
};
