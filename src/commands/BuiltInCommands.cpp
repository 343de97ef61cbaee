/*
 * Builds two lists of ready-made commands. One is read from a JSON resource inside the program,
 * the other is assembled in code from names, phrases and instructions. Neither function stores
 * anything: CustomCommandManager merges the lists into its own.
 */
#include "commands/BuiltInCommands.h"

#include "base/Files.h"
#include "base/Json.h"

using namespace Qt::StringLiterals;

QList<CustomVoiceCommand> BuiltInCommands::starters()
{
    auto commands = CustomVoiceCommand::listFromJson(Json::parse(readFile(u":/commands/starter-commands.json"_s)));
    // Both dates of a command get the same instant, so they're equal until the command is updated.
    for (CustomVoiceCommand& command : commands)
        command.createdAt = command.updatedAt = QDateTime::currentDateTimeUtc();
    return commands;
}

QList<CustomVoiceCommand> BuiltInCommands::rewrites()
{
    // Each template ends with the placeholder for the selection, so answerTo finds it there and
    // doesn't append the selected text a second time.
    const auto rewrite = [](const QString& name, const QStringList& phrases, const QString& instruction) {
        return CustomVoiceCommand{.name = name,
                                  .triggerPhrases = phrases,
                                  .promptTemplate =
                                      instruction + u" Write in the language of the text.\n\n{{selected_text}}"_s,
                                  .isBuiltIn = true};
    };
    // CustomCommandManager skips a rewrite if a command with the same name exists, ignoring case.
    return {
        rewrite(u"Make Professional"_s, {u"make it professional"_s, u"make this professional"_s},
                u"Rewrite this text in a professional, polished tone. Preserve the original meaning and key "
                "information."_s),
        rewrite(u"Make Concise"_s, {u"make it concise"_s, u"shorten this"_s, u"make this shorter"_s},
                u"Make the following text more concise. Remove unnecessary words while keeping the full meaning."_s),
        rewrite(u"Fix Grammar"_s, {u"fix grammar"_s, u"fix the grammar"_s, u"correct grammar"_s},
                u"Fix all grammar, spelling, and punctuation errors in the following text. Preserve the original tone "
                "and meaning."_s),
        rewrite(u"Make Friendly"_s, {u"make it friendly"_s, u"make this friendlier"_s, u"make it warmer"_s},
                u"Rewrite the following text in a warm, friendly, conversational tone."_s),
    };
}
