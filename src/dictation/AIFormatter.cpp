#include "dictation/AIFormatter.h"

#include "ai/CurrentAIService.h"
#include "ai/prompts/Instruction.h"
#include "ai/ReplyText.h"
#include "base/Log.h"
#include "base/text/LetterWithoutBlanks.h"
#include "dictation/PasteManager.h"
#include "dictation/requests/SpokenLanguages.h"
#include "dictation/TargetContext.h"
#include "ui/windows/Alert.h"

#include <QRegularExpression>
#include <QSet>

using namespace Qt::StringLiterals;
using AIFormatter::Result;

namespace {
/// Words that may only tell what to change in the selection never take its place.
bool canStandAsHeard(const Transcript& transcript)
{
    return transcript.source == Transcript::Source::spoken &&
           (transcript.selection.trimmed().isEmpty() || transcript.purpose == Transcript::Purpose::text);
}

/// What is pasted when no model has finished the text. Other words go to the clipboard.
QString fallback(const Transcript& transcript, const std::stop_token& stop)
{
    if (canStandAsHeard(transcript))
        return transcript.text;
    if (!stop.stop_requested())
        PasteManager::giveBack(transcript.text);
    return {};
}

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

/// Throws an AIServiceError when the model fails.
Task<Result> format(std::shared_ptr<AIService> service, Transcript transcript, FormattingContext context,
                    std::stop_token stop)
{
    const AIReply reply = co_await service->reply(transcript.text, context, stop);
    const std::optional<AgreedWord> word = agreedWordIn(reply.text, context.agreedWords);
    if (word && word != AgreedWord::text)
        co_return {.purpose =
                       word == AgreedWord::question ? Transcript::Purpose::question : Transcript::Purpose::request};
    const QString text =
        textOfReply(withoutAgreedWord(reply.text),
                    {.original = transcript.text, .order = transcript.selection, .isCode = isCode(context)});
    const bool isLost = transcript.source == Transcript::Source::spoken && keepsOwnWords(transcript.text, context) &&
                        (reply.isCutOff || isAboutSomethingElse(text, transcript));
    if (isLost && canStandAsHeard(transcript)) {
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

/// The clipboard has the words only until the next ones.
QString withWords(const QString& problem, const Transcript& transcript)
{
    return qtTrId("dictation.failed.message").arg(problem, transcript.text);
}

/// Started and not awaited, as all that is told here: the user can dictate on before they have read it.
Task<> offerAgain(Transcript transcript, QString problem)
{
    const auto answer = co_await ask({.title = qtTrId("ollama.connection.title"),
                                      .message = withWords(problem, transcript),
                                      .choices = {qtTrId("common.tryAgain")},
                                      .style = Alert::Style::warning,
                                      .isLate = !transcript.asked.isHeld()});
    if (answer)
        Q_EMIT PasteManager::shared().reconsidered(transcript);
}

void tell(const QString& title, const QString& message, const Transcript& transcript, std::stop_token replaced = {})
{
    start(warn(title, message, nullptr, std::move(replaced), !transcript.asked.isHeld()),
          "telling that no model has finished a text");
}

/// What is pasted all the same.
QString withoutModel(const QString& problem, const Transcript& transcript, const std::stop_token& stop)
{
    static std::stop_source shown; // the alert before it says the same
    const QString title = qtTrId("aiService.unavailable.title");
    const QString words = fallback(transcript, stop);
    if (stop.stop_requested())
        return words;
    if (words.isEmpty()) {
        tell(title, withWords(problem, transcript), transcript);
    } else {
        std::exchange(shown, {}).request_stop();
        tell(title, problem, transcript, shown.get_token());
    }
    return words;
}
} // namespace

Task<AIFormatter::Result> AIFormatter::finishedText(Transcript transcript, FormattingContext context,
                                                    std::stop_token stop)
{
    const CurrentAIService& current = CurrentAIService::shared();
    const std::shared_ptr<AIService> service = current.get();
    if (!current.isAvailable())
        co_return {withoutModel(*co_await service->checkConnection(), transcript, stop)};
    try {
        co_return co_await format(service, transcript, context, stop);
    } catch (const AIServiceError& error) {
        const QString problem = error.message();
        if (error.kind == AIServiceError::Kind::cancelled || stop.stop_requested())
            co_return {fallback(transcript, stop)}; // whoever cancelled it knows
        logLine(u"[Quorin] AI formatting failed: "_s + problem);
        // All that follow would be pasted as they were heard, and nobody would know why.
        if (error.kind == AIServiceError::Kind::refused)
            co_return {withoutModel(problem, transcript, stop)};
        if (service->provider() == AIProvider::ollama) {
            // The user can start it or fetch the model while the question is open.
            PasteManager::giveBack(transcript.text);
            start(offerAgain(transcript, problem), "offering to finish a text once more");
            co_return {};
        }
        const QString words = fallback(transcript, stop);
        if (words.isEmpty())
            tell(qtTrId("route.failed.title"), withWords(problem, transcript), transcript);
        co_return {words};
    }
}
