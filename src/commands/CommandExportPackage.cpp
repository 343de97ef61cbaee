#include "commands/CommandExportPackage.h"

#include "base/Files.h"
#include "base/Json.h"
#include "commands/JsonMembers.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {
constexpr qint64 largestPackage = 16 << 20; // some twenty thousand commands
}

QJsonObject CommandExportPackage::toJson() const
{
    return {{u"version"_s, version},
            {u"author"_s, author},
            {u"description"_s, description},
            {u"exportedAt"_s, JsonMembers::dateText(exportedAt)},
            {u"commands"_s, CustomVoiceCommand::listToJson(commands)}};
}

void writeExportPackage(const CommandExportPackage& package, const QString& path)
{
    writeFile(path, Json::pretty(package.toJson()));
}

CommandExportPackage readImportPackage(const QString& path)
{
    const QFileInfo file(path);
    // A device or a pipe has no size, and maybe no end.
    if (file.size() > largestPackage || (file.exists() && !file.isFile()))
        throw Error(qtTrId("customCommands.noPackage"));
    const QJsonObject json = Json::parseObject(readFile(path));
    const JsonMembers members(json);
    return {.version = members.integer(u"version"),
            .author = members.text(u"author"),
            .description = members.text(u"description"),
            .exportedAt = members.date(u"exportedAt"),
            .commands = CustomVoiceCommand::listFromJson(json[u"commands"])};
}
