#include "dictation/AIFormatter.h"

#include "ai/CurrentAIService.h"
#include "ai/prompts/Instruction.h"
#include "ai/ReplyText.h"
#include "base/Log.h"
#include "dictation/NextSentence.h"
#include "dictation/requests/SpokenLanguages.h"
#include "dictation/TargetContext.h"
#include "platform/Pasteboard.h"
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

/// What is pasted when no model has finished the text. Other spoken words go to the clipboard.
Task<QString> fallback(Transcript transcript, std::stop_token stop)
{
    if (canStandAsHeard(transcript))
        co_return transcript.text;
    if (transcript.source == Transcript::Source::spoken && !stop.stop_requested())
        co_await Pasteboard::shared().setText(transcript.text);
    co_return {};
}

/// Those with at least that many letters.
QSet<QString> wordsIn(const QString& text, int shortest)
{
    const QRegularExpression word(uR"(%1|[\p{L}\p{N}]{%2,})"_s.arg(letterWithoutBlanks).arg(shortest),
                                  QRegularExpression::UseUnicodePropertiesOption);
    QSet<QString> words;
    for (auto found = word.globalMatch(text.toLower()); found.hasNext();)
        words.insert(found.next().captured());
    return words;
}

/// Small models now and then answer a dictation ("I'm ready to help you edit your text"), or make up another one. Such
/// a text has next to none of the words, as "7:30" has none of "half past seven", but it is long.
bool isAboutSomethingElse(const QString& text, const Transcript& transcript)
{
    const bool mayBeTranslated = !findSpokenLanguages(transcript.text).isEmpty();
    if (mayBeTranslated || wordsIn(text, 1).size() <= std::max<qsizetype>(wordsIn(transcript.text, 1).size(), 5))
        return false;
    // Every text has words like "you" and "the".
    const int shortest = wordsIn(transcript.text, 4).isEmpty() ? 1 : 4;
    const QSet<QString> said = wordsIn(transcript.text, shortest);
    const QSet<QString> written = wordsIn(text, shortest);
    return (said & written).size() * 4 <= said.size() && !wordsIn(transcript.selection, shortest).intersects(written);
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

/// Its text is the `fallback` when the model failed.
Task<Result> format(std::shared_ptr<AIService> service, Transcript transcript, FormattingContext context,
                    std::stop_token stop)
{
    QString problem = qtTrId("dictation.emptyReply");
    try {
        const AIReply reply = co_await service->reply(transcript.text, context, stop);
        if (const std::optional<AgreedWord> word = agreedWordIn(reply.text, context.agreedWords))
            co_return {.purpose = *word == AgreedWord::question ? Transcript::Purpose::question
                                                                : Transcript::Purpose::request};
        const QString text = textOfReply(
            reply.text, {.original = transcript.text, .order = transcript.selection, .isCode = isCode(context)});
        const bool isLost = transcript.source == Transcript::Source::spoken &&
                            keepsOwnWords(transcript.text, context) &&
                            (reply.isCutOff || isAboutSomethingElse(text, transcript));
        if (isLost && canStandAsHeard(transcript)) {
            logLine(u"The dictation is pasted as it was heard: the model wrote something else"_s);
            co_return {transcript.text};
        }
        if (reply.isCutOff)
            problem = qtTrId("aiService.cutOff");
        else if (!text.isEmpty() && !isLost)
            co_return {.text = text,
                       .purpose = isRepeatedOverSelection(text, transcript, context) ? Transcript::Purpose::unknown
                                                                                     : Transcript::Purpose::text};
    } catch (const AIServiceError& error) {
        // Whoever cancelled it knows.
        problem = error.kind == AIServiceError::Kind::cancelled ? QString() : error.message();
    }
    if (!problem.isEmpty())
        logLine(u"[Quorin] AI formatting failed: "_s + problem);
    co_return {co_await fallback(transcript, stop), problem};
}

/// Tells why, where nothing is left to paste.
Task<Result> told(Result attempt, Attention asked, std::stop_token stop)
{
    if (attempt.text.isEmpty() && !attempt.problem.isEmpty())
        co_await warn(qtTrId("route.failed.title"), attempt.problem, nullptr, stop, !asked.isHeld());
    co_return attempt;
}

/// The user can start Ollama or fetch the model while the question is open. Empty when they give up.
Task<Result> tryAgain(Transcript transcript, QString problem, FormattingContext context, std::stop_token stop)
{
    const auto answer = co_await ask({.title = qtTrId("ollama.connection.title"),
                                      .message = qtTrId("ollama.connection.message").arg(problem),
                                      .choices = {qtTrId("common.tryAgain")},
                                      .style = Alert::Style::warning,
                                      .isLate = !transcript.asked.isHeld()},
                                     nullptr, stop);
    if (stop.stop_requested())
        co_return {};
    if (!answer) {
        co_await Pasteboard::shared().setText(transcript.text);
        co_return {};
    }
    const Attention asked;
    const Result attempt = co_await format(CurrentAIService::shared().get(), transcript, context, stop);
    co_return co_await told(attempt, asked, stop);
}
} // namespace

Task<AIFormatter::Result> AIFormatter::finishedText(Transcript transcript, FormattingContext context,
                                                    std::stop_token stop)
{
    const CurrentAIService& current = CurrentAIService::shared();
    const std::shared_ptr<AIService> service = current.get();
    if (!current.isAvailable()) {
        const QString problem = *co_await service->checkConnection();
        co_await warn(qtTrId("aiService.unavailable.title"), problem, nullptr, stop, !transcript.asked.isHeld());
        co_return {co_await fallback(transcript, stop)};
    }
    const Result attempt = co_await format(service, transcript, context, stop);
    if (!attempt.problem.isEmpty() && service->provider() == AIProvider::ollama && !stop.stop_requested())
        co_return co_await tryAgain(transcript, attempt.problem, context, stop);
    co_return co_await told(attempt, transcript.asked, stop);
}
