/*
 * Converts a package of commands to JSON and back, and writes or reads it as a file. Reading
 * checks the kind and size of the file before loading it, then parses the fields, and turns
 * parsing errors into a message for the user.
 */
#include "commands/CommandExportPackage.h"

#include "base/Files.h"
#include "base/Json.h"
#include "base/Log.h"
#include "storage/JsonReader.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {
// In bytes: 16 << 20 is 16,777,216, or 16 MiB. A file of exactly this size is still accepted.
constexpr qint64 maxPackageSize = 16 << 20; // about twenty thousand commands
}

QJsonObject CommandExportPackage::toJson() const
{
    return {{u"version"_s, version},
            {u"author"_s, author},
            {u"description"_s, description},
            {u"exportedAt"_s, JsonReader::isoText(exportedAt)},
            {u"commands"_s, CustomVoiceCommand::listToJson(commands)}};
}

void writeExportPackage(const CommandExportPackage& package, const QString& path)
{
    writeFile(path, Json::pretty(package.toJson()));
}

CommandExportPackage readImportPackage(const QString& path)
{
    // A path that doesn't exist passes the check below with size 0, and is left to readFile.
    const QFileInfo file(path);
    // Devices and pipes don't have a size, and may never end.
    if (file.size() > maxPackageSize || (file.exists() && !file.isFile()))
        throw Error(qtTrId("customCommands.noPackage"));
    // Only a JsonError is logged and replaced by the message about a damaged package. Other errors
    // pass through unchanged.
    try {
        const JsonReader read(Json::parseObject(readFile(path)));
        return {.version = read.integer<qint64>(u"version"),
                .author = read.text(u"author"),
                .description = read.text(u"description"),
                .exportedAt = read.isoDate(u"exportedAt"),
                .commands = CustomVoiceCommand::listFromJson(read.list(u"commands"))};
    } catch (const JsonError& error) {
        logLine(u"Can't read the command package: "_s + error.message());
        throw Error(qtTrId("customCommands.damagedPackage"));
    }
}
