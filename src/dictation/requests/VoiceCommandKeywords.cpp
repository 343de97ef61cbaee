/*
 * Checks whether a transcript asks for a given command. Each command has a text with phrases
 * separated by commas, and both the English text and the one in the current language are used. One
 * phrase that satisfies `asksFor` is enough.
 */
#include "dictation/requests/VoiceCommandKeywords.h"

#include "base/EnumTable.h"
#include "base/text/Translations.h"
#include "dictation/requests/SpokenRequest.h"

#include <algorithm>
#include <QCoreApplication>
#include <QStringList>

namespace {
constexpr auto phrases = enumTable<VoiceCommand, const char*>({
    {VoiceCommand::readme, QT_TRID_NOOP("voiceCommand.readme")},
    {VoiceCommand::createApp, QT_TRID_NOOP("voiceCommand.createApp")},
    {VoiceCommand::explain, QT_TRID_NOOP("voiceCommand.explain")},
    {VoiceCommand::improve, QT_TRID_NOOP("voiceCommand.improve")},
    {VoiceCommand::translate, QT_TRID_NOOP("voiceCommand.translate")},
});
} // namespace

bool VoiceCommandKeywords::isGiven(const Transcript& transcript, VoiceCommand command)
{
    const char* const id = phrases[int(command)];
    QStringList all = englishText(id).split(u',') + qtTrId(id).split(u',');
    all.removeDuplicates();
    return std::ranges::any_of(all, [&](const QString& phrase) {
        const QString wanted = phrase.trimmed();
        // An empty translation or a comma at the end leaves an empty piece, which isn't searched
        // for.
        return !wanted.isEmpty() && asksFor(transcript, wanted);
    });
}
