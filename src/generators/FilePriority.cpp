/*
 * Sorts planned files by what their paths suggest they contain, lowest number first: schemas and
 * build files, then models, routes, services and finally the interface. `filePriority` finds the
 * number, and `sortedByPriority` groups the files by it.
 */
#include "generators/FilePriority.h"

#include <map>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
struct Rule
{
    Rule(const QString& pattern, int priority)
        : path(pattern, QRegularExpression::CaseInsensitiveOption), priority(priority)
    {
    }

    QRegularExpression path;
    int priority;
};
} // namespace

// Special cases have to precede general ones: "src/models/index.js" fits both rules for models,
// and gets 15 instead of 20.
int filePriority(const QString& path)
{
    // The first match wins.
    static const Rule rules[] = {
        {uR"(\.sql$|schema[^/]*$)"_s, 0},
        {uR"(^(?-i:package\.json)$|(^|/)(pom\.xml|build\.gradle)$)"_s, 5},
        {uR"((^|/)(settings\.gradle|\.gitignore)$|\.example$)"_s, 6},
        {uR"((^|/)application\.(properties|yml)$)"_s, 7},
        {uR"(/(db|database)/)"_s, 10},
        {uR"(/exceptions?/)"_s, 12},
        {uR"(/models?/(.*/)?(index\.[jt]s|__init__\.py)$)"_s, 15},
        {uR"(/models?/)"_s, 20},
        {uR"(/repositor(y|ies)/)"_s, 22},
        {uR"(^(?=.*/service/).*/java/)"_s, 24},
        {uR"(/(routes|controllers?)/(.*/)?index\.[jt]s$)"_s, 25},
        {uR"(/(routes|controllers?)/)"_s, 30},
        {uR"((^|/)((server|app)\.[jt]s|(main|app)\.py|application\.java)$)"_s, 35},
        {uR"(/config/)"_s, 36},
        {uR"(/middleware/)"_s, 37},
        {uR"(/(services|providers)/|(service|provider)[^/]*$)"_s, 40},
        {uR"(/(screens|views)/|(screen|view)[^/]*$)"_s, 45},
        {uR"(/(widgets|components)/|(widget|component)[^/]*$)"_s, 50},
    };
    for (const Rule& rule : rules) {
        if (path.contains(rule.path))
            return rule.priority;
    }
    // Files that fit no rule come after the components, which have 50.
    return 60;
}

// The prefix can change the result, since many rules need a slash before the folder:
// "models/user.js" gets 60, but 20 with the prefix "app/".
QList<PlannedFile> sortedByPriority(const QList<PlannedFile>& files, const QString& prefix)
{
    // A map goes through its keys in ascending order, and each group keeps the order in which its
    // files were given.
    std::map<int, QList<PlannedFile>> groups;
    for (const PlannedFile& file : files)
        groups[filePriority(prefix + file.path)] << file;
    QList<PlannedFile> sorted;
    for (const auto& [priority, group] : groups)
        sorted << group;
    return sorted;
}
