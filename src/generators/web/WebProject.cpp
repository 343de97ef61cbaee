/*
 * Turns a framework's tables and a settled design into planned paths, file texts and prompts. The
 * constructor computes the entities and the template values once, and the other methods only read
 * them. A planned file made for an entity carries its name as the subject, which the route lookup
 * later uses to tell it from a general file. File texts and guidance both go through
 * fillFirstMatch() and fill(), but use different routes.
 */
#include "generators/web/WebProject.h"

#include "base/text/Text.h"
#include "generators/Templates.h"
#include "generators/web/WebValues.h"

#include <algorithm>

using namespace Qt::StringLiterals;

// The family is kept by reference, so it has to outlive the project. The request is copied.
WebProject::WebProject(const WebFamily& family, const ProjectDesign& design)
    : m_family(family), m_request(design.request), m_entities(WebValues::entitiesWithPages(design)),
      m_values(WebValues::of(family, design))
{
}

QList<PlannedFile> WebProject::buildFileListWithAuth() const
{
    QList<PlannedFile> files;
    for (const WebPlanGroup& group : m_family.plan) {
        if (!applies(group.when))
            continue;
        // The first path decides for the whole group, so paths with and without placeholders can't
        // be mixed with the general one in front.
        if (!group.paths.first().contains(u'{')) {
            for (const QString& path : group.paths)
                files << PlannedFile{path};
            continue;
        }
        for (const QJsonValue& entity : m_values[u"entities"].toArray()) {
            for (QString path : group.paths) {
                // The key in lowercase is the name of the entity's value: "{Name}" is filled from
                // "name", "{page}" from "page".
                for (const QString& key : {u"Name"_s, u"lower"_s, u"module"_s, u"page"_s})
                    path.replace(u"{%1}"_s.arg(key), entity[key.toLower()].toString());
                files << PlannedFile{.path = path, .subject = entity[u"name"].toString()};
            }
        }
    }
    for (const QString& path : m_family.authFiles) {
        // The search covers the files added so far, so a path that the plan already has isn't
        // planned twice.
        if (m_request.includeAuth && std::ranges::count(files, path, &PlannedFile::path) == 0)
            files << PlannedFile{path};
    }
    return files;
}

std::optional<QString> WebProject::getStaticFileContent(const PlannedFile& file) const
{
    return fillFirstMatch(m_family.routes, file);
}

QString WebProject::getFileGuidance(const PlannedFile& file) const
{
    const QString rules = getFrameworkGuidance();
    // A row's template can include the general rules as "rules". Without a matching row, the rules
    // alone are the guidance.
    return fillFirstMatch(m_family.guidance, file, {{u"rules"_s, rules}}).value_or(rules);
}

QString WebProject::getFrameworkGuidance() const
{
    return fill(m_family.folder + u"/prompts/framework.txt"_s);
}

QString WebProject::getFileListPrompt() const
{
    return fill(m_family.folder + u"/prompts/file-list.txt"_s);
}

QString WebProject::fill(const QString& templateName, const QJsonObject& extraValues) const
{
    QJsonObject values = m_values;
    // An extra value replaces the project's value of the same name as a whole; objects aren't
    // merged.
    for (auto value = extraValues.begin(); value != extraValues.end(); ++value)
        values.insert(value.key(), value.value());
    return fillTemplate(u"web/"_s + templateName, values);
}

bool WebProject::applies(WebCondition condition) const
{
    switch (condition) {
    case WebCondition::withDashboard:
        return m_request.includeDashboard;
    case WebCondition::withAuth:
        return m_request.includeAuth;
    case WebCondition::withBoard:
        return m_values[u"board"].isObject();
    case WebCondition::withDashboardOrEntities:
        return m_request.includeDashboard || !m_entities.isEmpty();
    case WebCondition::withoutDashboardAndEntities:
        // Defined as the negation, so exactly one of the two conditions holds for a project.
        return !applies(WebCondition::withDashboardOrEntities);
    case WebCondition::always:
        break;
    }
    return true;
}

std::optional<QString> WebProject::fillFirstMatch(const QList<WebRoute>& routes, const PlannedFile& file,
                                                  QJsonObject values) const
{
    for (const WebRoute& route : routes) {
        // With the slash in front, a pattern can ask for a complete file name even at the top of
        // the folder.
        const QRegularExpressionMatch match = route.pattern.match(u'/' + file.path);
        if (!match.hasMatch() || !applies(route.when))
            continue;
        values[u"path"_s] = file.path;
        values[u"file"_s] = match.captured(u"file");
        if (match.hasCaptured(u"entity")) {
            // Hyphens and letter case don't count: "order-item" finds the entity OrderItem.
            const auto entity =
                std::ranges::find(m_entities, inLowerCase(match.captured(u"entity")).remove(u'-'),
                                  [](const EntityDefinition& entity) { return inLowerCase(entity.name); });
            if (entity == m_entities.end())
                continue;
            // The position in m_entities is used as the index in the values, so both lists have to
            // keep the same order.
            values[u"entity"_s] = m_values[u"entities"][entity - m_entities.begin()];
        } else if (!file.subject.isEmpty()) {
            continue; // for an entity named Base, BaseTable is its own table, not the general one
        }
        return fill(QString(route.templateName).replace(u"%1"_s, match.captured(u"file")), values);
    }
    return {};
}
