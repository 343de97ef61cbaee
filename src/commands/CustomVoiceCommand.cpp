#include "commands/CustomVoiceCommand.h"

#include "base/EnumTable.h"
#include "base/text/UuidText.h"
#include "commands/JsonMembers.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr auto actionNames = enumTable<CommandActionType, QStringView>({
    {CommandActionType::paste, u"paste"},
    {CommandActionType::showInChat, u"showInChat"},
    {CommandActionType::copyToClipboard, u"copyToClipboard"},
});

CommandActionType actionOf(const JsonMembers& members)
{
    const auto found = std::ranges::find(actionNames, QStringView(members.text(u"actionType")));
    if (found == std::end(actionNames))
        JsonMembers::refuse(u"actionType");
    return CommandActionType(found - std::begin(actionNames));
}

CustomVoiceCommand commandOf(const JsonMembers& members)
{
    return {.id = members.uuid(u"id"),
            .name = members.text(u"name"),
            .triggerPhrases = members.texts(u"triggerPhrases"),
            .promptTemplate = members.text(u"promptTemplate"),
            .actionType = actionOf(members),
            .requiresSelectedText = members.flag(u"requiresSelectedText"),
            .targetApps = members.has(u"targetApps") ? std::optional(members.texts(u"targetApps")) : std::nullopt,
            .isEnabled = members.flag(u"isEnabled"),
            .isBuiltIn = members.flag(u"isBuiltIn"),
            .createdAt = members.date(u"createdAt"),
            .updatedAt = members.date(u"updatedAt")};
}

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
                     {u"createdAt"_s, JsonMembers::dateText(createdAt)},
                     {u"updatedAt"_s, JsonMembers::dateText(updatedAt)}};
    if (targetApps)
        json[u"targetApps"] = QJsonArray::fromStringList(*targetApps);
    return json;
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
    if (!json.isArray())
        JsonMembers::refuse(u"commands");
    QList<CustomVoiceCommand> commands;
    for (const QJsonValue& entry : json.toArray())
        commands.append(commandOf(JsonMembers(entry.toObject())));
    return commands;
}
