#pragma once

#include "base/Task.h"
#include "codegen/design/entities/FieldType.h"
#include "codegen/repair/BuildResult.h"
#include "codegen/request/GenerationOptions.h"

#include <chrono>
#include <QRegularExpression>
#include <stop_token>

/// When a row of a framework's tables applies.
enum class WebCondition {
    always,
    withDashboard,
    withAuth,
    withBoard,
    withDashboardOrEntities,
    withoutDashboardAndEntities
};

/// Paths that follow each other in a plan. A group is repeated for each entity if its paths contain "{Name}",
/// "{lower}", "{module}", or "{page}".
struct WebPlanGroup
{
    QStringList paths;
    WebCondition when = WebCondition::always;
};

/// Maps a path to a template. The first match wins.
struct WebRoute
{
    WebRoute(QAnyStringView pattern, QAnyStringView templateName, WebCondition when = WebCondition::always)
        : pattern(pattern.toString()), templateName(templateName.toString()), when(when)
    {
    }

    /// Matched against "/" plus the path. If there's a group `entity`, it has to be the name of an
    /// entity, in any letter case.
    QRegularExpression pattern;
    /// The template's path below resources/generators/web. %1 is the group `file`.
    QString templateName;
    WebCondition when;
};

/// What templates print for a field, depending on its type. `field.COLUMN` is the cell of the first row that fits.
struct WebFieldTable
{
    /// May contain <%name%>, <%inputName%>, <%label%>, and <%target%>, which is the entity that the field refers to.
    struct Cell
    {
        Cell(const char* both) : Cell(both, both) {}
        Cell(const char* required, const char* optional) : required(required), optional(optional) {}

        const char* required;
        const char* optional;
    };
    struct Row
    {
        Row(FieldType::Kind kind, QList<Cell> cells, const char* words = "")
            : kind(kind), cells(std::move(cells)), words(QString::fromUtf8(words))
        {
        }

        FieldType::Kind kind;
        QList<Cell> cells;
        QRegularExpression words; ///< matched against the words of the name in lowercase: "unit price"
    };

    QList<const char*> columns;
    QList<Row> rows;
};

/// Recognizes an error in a tool's output.
struct WebErrorLine
{
    WebErrorLine(const char* pattern, int followingLines = 0)
        : pattern(QString::fromUtf8(pattern)), followingLines(followingLines)
    {
    }

    QRegularExpression pattern; ///< matched against the trimmed line
    int followingLines;         ///< lines after it that belong to the error
};

/// A tool that checks the installed project. A framework's last step is its build, which alone decides the outcome.
struct WebCheckStep
{
    QString heading; ///< the heading of its section in the transcript: "TypeScript Check"
    QString name;    ///< its name in the system log: "TypeScript check"
    QStringList command;
    QList<WebErrorLine> errors = {};
    std::optional<std::chrono::seconds> limit = {};
};

/// Everything that is specific to the frontends of one framework.
struct WebFamily
{
    WebFramework framework;
    QString name;   ///< its name in the system log: "React"
    QString folder; ///< the folder of its resources, including prompts/framework.txt and prompts/file-list.txt

    QList<WebPlanGroup> plan;
    QStringList authFiles; ///< added to the plan unless it already has them
    QList<WebRoute> routes;
    QList<WebFieldTable> fieldTables;
    /// In lowercase. An entity with such a name would collide with a file or an import.
    QStringList takenNames = {};
    QStringList automaticFields = {}; ///< in lowercase; not in forms, unless the backend requires them
    QStringList userLinks = {};       ///< in lowercase; a form with logins sends the signed-in user instead
    bool encodesPages = false;        ///< the router compares addresses as the browser encodes them: "/%C3%B6l"

    /// What the model is told about a file without a template. Of the planned files, that's only authApi.js in plain
    /// HTML. Without a row here, a file gets prompts/framework.txt.
    QList<WebRoute> guidance;
    QStringList fenceTags; ///< such as "tsx"; a reply that still has such a fence is refused
    /// What a reply has to contain, by the end of the file's name. The first match wins.
    QList<std::pair<QString, QRegularExpression>> requiredWords;

    bool usesNpm = true;
    std::optional<std::chrono::seconds> installLimit = {};
    QList<WebCheckStep> checkSteps;
    /// Replaces the steps if the framework has no build.
    Task<BuildResult> (*ownCheck)(QString folder, std::stop_token) = nullptr;
};
