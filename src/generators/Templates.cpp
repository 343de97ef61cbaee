#include "generators/Templates.h"

#include "base/text/TextTemplate.h"

#include <map>
#include <QFile>

namespace {
QString resource(const QString& path)
{
    return QStringLiteral(":/generators/") + path;
}
} // namespace

QString fillTemplate(const QString& path, const QJsonObject& values)
{
    static std::map<QString, TextTemplate> templates;
    return templates.try_emplace(path, resource(path)).first->second.fill(values);
}

bool hasTemplate(const QString& path)
{
    return QFile::exists(resource(path));
}
