#include "commands/CustomVoiceCommand.h"

#include "base/EnumTable.h"
#include "base/text/UuidText.h"
#include "storage/JsonReader.h"

using namespace Qt::StringLiterals;

namespace {
constexpr auto actionNames = enumTable<CommandActionType, QStringView>({
    {CommandActionType::paste, u"paste"},
    {CommandActionType::showInChat, u"showInChat"},
    {CommandActionType::copyToClipboard, u"copyToClipboard"},
});
} // namespace

QString CustomVoiceCommand::displayName() const
{
    return name.trimmed().isEmpty() ? qtTrId("customCommands.unnamed") : name;
}

CustomVoiceCommand CustomVoiceCommand::freshCopy() const
{
    CustomVoiceCommand copy = *this;
    copy.id = QUuid::createUuid();
    copy.isBuiltIn = false;
    copy.createdAt = copy.updatedAt = QDateTime::currentDateTimeUtc();
    return copy;
}

QJsonObject CustomVoiceCommand::toJson() const
{
    QJsonObject json{{u"id"_s, uuidText(id)},
                     {u"name"_s, name},
                     {u"triggerPhrases"_s, QJsonArray::fromStringList(triggerPhrases)},
                     {u"promptTemplate"_s, promptTemplate},
                     {u"actionType"_s, actionNames[int(actionType)].toString()},
                     {u"requiresSelectedText"_s, requiresSelectedText},
                     {u"isEnabled"_s, isEnabled},
                     {u"isBuiltIn"_s, isBuiltIn},
                     {u"createdAt"_s, JsonReader::isoText(createdAt)},
                     {u"updatedAt"_s, JsonReader::isoText(updatedAt)}};
    if (targetApps)
        json[u"targetApps"] = QJsonArray::fromStringList(*targetApps);
    return json;
}

CustomVoiceCommand CustomVoiceCommand::fromJson(const JsonReader& read)
{
    return {.id = read.id(u"id"),
            .name = read.text(u"name"),
            .triggerPhrases = read.texts(u"triggerPhrases"),
            .promptTemplate = read.text(u"promptTemplate"),
            .actionType = read.enumValue<CommandActionType>(u"actionType", actionNames),
            .requiresSelectedText = read.flag(u"requiresSelectedText"),
            .targetApps = read.ifPresent(&JsonReader::texts, u"targetApps"),
            .isEnabled = read.flag(u"isEnabled"),
            .isBuiltIn = read.flag(u"isBuiltIn"),
            .createdAt = read.isoDate(u"createdAt"),
            .updatedAt = read.isoDate(u"updatedAt")};
}

QJsonArray CustomVoiceCommand::listToJson(const QList<CustomVoiceCommand>& commands)
{
    QJsonArray json;
    for (const CustomVoiceCommand& command : commands)
        json.append(command.toJson());
    return json;
}

QList<CustomVoiceCommand> CustomVoiceCommand::listFromJson(const QJsonValue& json)
{
    QList<CustomVoiceCommand> commands;
    for (const JsonReader& command : JsonReader({{u"commands"_s, json}}).objects(u"commands"))
        commands.append(fromJson(command));
    return commands;
}
