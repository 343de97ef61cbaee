#pragma once

#include "base/Task.h"
#include "codegen/design/entities/FieldType.h"
#include "codegen/repair/BuildResult.h"
#include "codegen/request/GenerationOptions.h"

#include <chrono>
#include <QRegularExpression>
#include <stop_token>

/// What a row of a family's tables depends on.
enum class WebCondition {
    always,
    withDashboard,
    withAuth,
    withBoard,
    withDashboardOrEntities,
    withoutDashboardAndEntities
};

/// Paths that follow each other in a plan. A group with an entity's values in them, "{Name}", "{lower}",
/// "{module}" or "{page}", is repeated for each entity.
struct WebPlanGroup
{
    QStringList paths;
    WebCondition when = WebCondition::always;
};

/// Leads from a path to a template. The first row that matches counts.
struct WebRoute
{
    WebRoute(QAnyStringView pattern, QAnyStringView templateName, WebCondition when = WebCondition::always)
        : pattern(pattern.toString()), templateName(templateName.toString()), when(when)
    {
    }

    /// Searched in "/" and the path. With a group `entity` the row matches only if that names one, in any letter case.
    QRegularExpression pattern;
    /// Below resources/generators/web; %1 is the group `file`.
    QString templateName;
    WebCondition when;
};

/// What templates print for a field, by its type: `field.COLUMN` is the cell of the first row that fits.
struct WebFieldTable
{
    /// May hold <%name%>, <%inputName%>, <%label%> and <%target%>, the entity that is referred to.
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
        QRegularExpression words; ///< searched in the name's words, in lower case: "unit price"
    };

    QList<const char*> columns;
    QList<Row> rows;
};

/// Marks a line of a tool's output as an error.
struct WebErrorLine
{
    WebErrorLine(const char* pattern, int followingLines = 0)
        : pattern(QString::fromUtf8(pattern)), followingLines(followingLines)
    {
    }

    QRegularExpression pattern; ///< searched in the trimmed line
    int followingLines;         ///< that belong to the error
};

/// A tool that checks the installed project. The last step of a family is its build, which alone decides.
struct WebCheckStep
{
    QString heading; ///< of its section in the transcript: "TypeScript Check"
    QString name;    ///< in the system log: "TypeScript check"
    QStringList command;
    QList<WebErrorLine> errors = {};
    std::optional<std::chrono::seconds> limit = {};
};

/// All that is particular to the frontends of one framework.
struct WebFamily
{
    WebFramework framework;
    QString name;   ///< in the system log: "React"
    QString folder; ///< of its resources, which has prompts/framework.txt and prompts/file-list.txt

    QList<WebPlanGroup> plan;
    QStringList authFiles; ///< follow the plan where it doesn't have them
    QList<WebRoute> routes;
    QList<WebFieldTable> fieldTables;
    /// In lower case. An entity of such a name would collide with a file or an import.
    QStringList takenNames = {};
    QStringList automaticFields = {}; ///< in lower case; stand in no form, unless the backend requires them
    QStringList userLinks = {};       ///< in lower case; a form with logins sends the signed-in user in their place
    bool encodesPages = false;        ///< the router compares addresses as the browser has them: "/%C3%B6l"

    /// What the model is told of a file that `routes` has no template for: of those that are planned only authApi.js of
    /// plain HTML. Without a row it gets prompts/framework.txt.
    QList<WebRoute> guidance;
    QStringList fenceTags; ///< "tsx": a reply that still holds such a fence is refused
    /// What a reply must contain, by the end of the file's name. The first that fits counts.
    QList<std::pair<QString, QRegularExpression>> replyWords;

    bool usesNpm = true;
    std::optional<std::chrono::seconds> installLimit = {};
    QList<WebCheckStep> checkSteps;
    /// Takes the place of the steps in a family that has no build.
    Task<BuildResult> (*ownCheck)(QString folder, std::stop_token) = nullptr;
};
