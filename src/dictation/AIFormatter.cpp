#include "dictation/AIFormatter.h"

#include "ai/CurrentAIService.h"
#include "ai/prompts/Instruction.h"
#include "ai/ReasoningBlocks.h"
#include "ai/ReplyText.h"
#include "base/Log.h"
#include "base/text/LetterWithoutBlanks.h"
#include "config/Settings.h"
#include "dictation/requests/SpokenLanguages.h"
#include "dictation/TargetContext.h"

#include <QRegularExpression>
#include <QSet>

using namespace Qt::StringLiterals;
using AIFormatter::Result;

namespace {
/// In the settings file. A model that has worked once is missed when it fails.
const QString hasWorkedKey = u"hasModelFinishedText"_s;

/// Those with at least that many letters. Numbers don't count: they are spoken as words.
QSet<QString> wordsIn(const QString& text, int shortest)
{
    const QRegularExpression word(uR"(%1|\p{L}{%2,})"_s.arg(letterWithoutBlanks).arg(shortest),
                                  QRegularExpression::UseUnicodePropertiesOption);
    QSet<QString> words;
    for (auto found = word.globalMatch(text.toLower()); found.hasNext();)
        words.insert(found.next().captured());
    return words;
}

/// Whether a word of one is like one of the other: "thanks" and "thank", "gonna" and "going".
bool beginAlike(const QSet<QString>& some, const QSet<QString>& others)
{
    return std::ranges::any_of(some, [&](const QString& word) {
        return std::ranges::any_of(others, [&](const QString& other) { return other.startsWith(word.left(2)); });
    });
}

/// Models now and then answer a dictation ("I'm ready to help you edit your text", "I can't help with that request"),
/// or make up another one. What they write down keeps most of the words, and what is left of many taken back is the
/// user's.
bool isAboutSomethingElse(const QString& text, const Transcript& transcript)
{
    constexpr int few = 8;
    const qsizetype saidWords = wordsIn(transcript.text, 1).size();
    const qsizetype writtenWords = wordsIn(text, 1).size();
    if (!findSpokenLanguages(transcript.text).isEmpty())
        return false;
    // "8 p.m.", "ASAP"
    static const QRegularExpression digit(uR"(\d)"_s);
    const bool isAbbreviated = text.contains(digit) || text == text.toUpper();
    // Every text has words like "you" and "the", but an answer may be no more than "Yes."
    const bool isTiny = wordsIn(transcript.text, 4).isEmpty() || (!isAbbreviated && wordsIn(text, 4).isEmpty());
    const int shortest = isTiny ? 1 : 4;
    const QSet<QString> said = wordsIn(transcript.text, shortest);
    const QSet<QString> written = wordsIn(text, shortest);
    const qsizetype compared = std::min(said.size(), written.size());
    // Of a short dictation next to nothing may be left: "7:30" has no word of "half past seven". But "You're welcome!"
    // has others than "Thank you for the photos."
    if (saidWords <= few && writtenWords <= std::max<qsizetype>(saidWords, 5))
        return saidWords > 2 && (writtenWords > 1 || !isAbbreviated) && compared > 0 && !beginAlike(said, written) &&
               transcript.selection.trimmed().isEmpty();
    const qsizetype shared = (said & written).size();
    const bool isMostlyLost = writtenWords * 2 < saidWords;
    const bool isLongSelection = wordsIn(transcript.selection, 5).size() > few;
    return compared > 0 && shared * 4 <= compared * (isMostlyLost ? 3 : 2) &&
           !wordsIn(transcript.selection, isLongSelection ? 5 : shortest).intersects(written);
}

/// A model that doesn't understand an order about the selection may give it back.
bool isRepeatedOverSelection(const QString& text, const Transcript& transcript, const FormattingContext& context)
{
    if (transcript.source == Transcript::Source::spoken || transcript.purpose == Transcript::Purpose::text ||
        transcript.selection.trimmed().isEmpty() || context.appType.kind == TextFormat::terminal)
        return false;
    const QSet<QString> said = wordsIn(transcript.text, 1);
    const QSet<QString> written = wordsIn(text, 1);
    return (said & written).size() * 4 >= std::max(said.size(), written.size()) * 3;
}
} // namespace

bool AIFormatter::hasWorked()
{
    return Settings::shared().file().value<bool>(hasWorkedKey);
}

Task<Result> AIFormatter::finishedText(Transcript transcript, FormattingContext context, std::stop_token stop)
{
    const AIReply reply = co_await CurrentAIService::shared().get()->reply(transcript.text, context, stop);
    if (!hasWorked())
        Settings::shared().file().setValue(hasWorkedKey, true);
    const std::optional<AgreedWord> word = agreedWordIn(reply.text, context.agreedWords);
    if (word && word != AgreedWord::text)
        co_return {.purpose =
                       word == AgreedWord::question ? Transcript::Purpose::question : Transcript::Purpose::request};
    const QString text =
        textOfReply(withoutAgreedWord(reply.text),
                    {.original = transcript.text, .order = transcript.selection, .isCode = isCode(context)});
    const bool isRefused = text.isEmpty() && !withoutReasoning(reply.text).trimmed().isEmpty();
    const bool isLost = transcript.source == Transcript::Source::spoken && keepsOwnWords(transcript.text, context) &&
                        (reply.isCutOff || isRefused || isAboutSomethingElse(text, transcript));
    if (isLost && transcript.canStandAsHeard()) {
        logLine(u"The dictation is pasted as it was heard: the model wrote something else"_s);
        co_return {transcript.text};
    }
    if (reply.isCutOff || text.isEmpty() || isLost)
        throw AIServiceError(AIServiceError::Kind::other,
                             reply.isCutOff ? qtTrId("aiService.cutOff") : qtTrId("dictation.emptyReply"));
    co_return {.text = text,
               .purpose = !word && isRepeatedOverSelection(text, transcript, context) ? Transcript::Purpose::unknown
                                                                                      : Transcript::Purpose::text};
}
