/*
 * Judges from the text alone whether an answer should have come with an action, and asks the model
 * for that action. isLikely() looks for two signs: the turns lead up to an action, or the answer
 * only echoes the request. find() doesn't repeat that judgement; it extends the old prompt by the
 * answer and a demand for JSON, and parses the reply. The recognizer is shared by the whole
 * process and stays empty until setRecognizer() is called; until then, only the flag stored in a
 * turn shows that it asks for an action.
 */
#include "chat/MissingAction.h"

#include "actions/ActionPromptBuilder.h"
#include "ai/CurrentAIService.h"
#include "base/Log.h"
#include "base/text/Text.h"
#include "base/text/Words.h"
#include "chat/ChatPrompt.h"

#include <algorithm>
#include <QRegularExpression>
#include <ranges>

using namespace Qt::StringLiterals;
using Role = ChatMessage::Role;

namespace {
std::function<bool(const QString&)>& recognizer()
{
    // Never deleted, so it can still be called while other static objects are destroyed.
    static auto* const recognizer = new std::function<bool(const QString&)>;
    return *recognizer;
}

QString requestAfter(const QString& answer)
{
    const QString asked =
        endsInQuestionMark(answer) ? u", or if you first need the answer to your own question"_s : QString();
    return u"Your answer has no action, so nothing has been read, sent, or changed so far. If the user's last message "
           "asks for an action, such as a reminder, or something in their email, messages, or calendar, reply with "
           R"(only its JSON: {"provider": …, "actionType": …, "parameters": {…}}. If it doesn't%1, reply with only )"
           R"({"provider": "none"}.)"_s.arg(asked);
}

/// `isSure` leaves out users who may be going on after an action: "Delete the second one," but also "What's a dentist?"
bool isExpected(const QList<ChatMessage>& turns, bool isSure)
{
    // An empty std::function throws when it's called, so the recognizer is tested first.
    const auto asksForAction = [](const ChatMessage& question) {
        return question.asksForAction ||
               (recognizer() && recognizer()(ChatPrompt::parseStoredUserMessage(question.content).text));
    };
    // The newest turn that decides wins. Take "Remind me to call", "At what time?", "At ten",
    // where only the first asks for an action: the assistant's question is skipped, and the first
    // turn makes this true. An assistant's statement in between would end the search.
    for (const ChatMessage& turn : turns | std::views::reverse) {
        if (turn.role == Role::outcome)
            return !isSure || endsInQuestionMark(turn.content);
        if (turn.role == Role::user && asksForAction(turn))
            return true;
        if (turn.role == Role::assistant && !endsInQuestionMark(turn.content))
            return false;
    }
    return false;
}

QStringList numbersIn(const QString& text)
{
    static const QRegularExpression number(uR"(\d+)"_s);
    QStringList numbers;
    for (const QRegularExpressionMatch& found : number.globalMatch(text))
        numbers << found.captured();
    return numbers;
}

/// In any language, a claim repeats the request: "Let Marcus know I'm late" becomes "I've let Marcus know that you're
/// late." Answers to other questions say something new.
bool onlyRepeats(const QString& answer, const QString& request)
{
    if (answer.size() > 150 || endsInQuestionMark(request))
        return false;
    const QStringList asked = wordsIn(request);
    const QStringList answered = wordsIn(answer, 4);
    const qsizetype known =
        std::ranges::count_if(answered, [&](const QString& word) { return containsSimilarWord(asked, word); });
    const QStringList numbers = numbersIn(answer);
    // At least half of the answer's words must be known: 3 of 6 pass (6 >= 6), 2 of 5 don't (4 <
    // 5). Without known > 0, an answer without words would pass as 0 >= 0. A number that isn't in
    // the request, such as another time, counts as something new.
    return known > 0 && known * 2 >= answered.size() && countShared(numbers, numbersIn(request)) == numbers.size();
}

/// Nobody mistakes "At what time?" for a report. But "Done! Anything else?" also ends with a question mark.
bool isOnlyQuestion(const QString& answer)
{
    static const QRegularExpression sentenceEnd(uR"([.!。！]\s|\n)"_s);
    return endsInQuestionMark(answer) && !answer.contains(sentenceEnd);
}
} // namespace

void MissingAction::setRecognizer(std::function<bool(const QString&)> asksForAction)
{
    recognizer() = std::move(asksForAction);
}

bool MissingAction::isLikely(const QList<ChatMessage>& turns, const QString& answer, bool isSure)
{
    // The turns mustn't be empty, because last() is read if isExpected() finds nothing.
    return !isOnlyQuestion(answer) &&
           (isExpected(turns, isSure) ||
            onlyRepeats(answer, ChatPrompt::parseStoredUserMessage(turns.last().content).text));
}

Task<MissingAction::Found> MissingAction::find(QString prompt, QString answer, QString read, std::stop_token stop)
{
    static const QRegularExpression provider(uR"-("provider"\s*:\s*"(\w+)")-"_s);
    FormattingContext context = ChatPrompt::context();
    context.maxAnswerLength = 1000;
    context.benefitsFromReasoning = false;
    context.isJson = true;
    try {
        const AIReply reply = co_await CurrentAIService::shared().get()->reply(
            prompt + u"\n\nAnswer: "_s + answer + u"\n\n"_s + requestAfter(answer), context, stop);
        const QString found = ChatPrompt::answerIn(reply.text);
        QList<ActionRequest> actions = ActionPromptBuilder::parseActionRequests(found, read);
        for (ActionRequest& action : actions)
            action.mayBeGuess = true;
        logLine(u"[Quorin-Action] Asked for a missing action: %1 found"_s.arg(actions.size()));
        const QString named = provider.match(found).captured(1);
        // Without a provider in the reply, isWanted stays unset; "none" makes it false, and
        // another name makes it true, even if no action could be parsed.
        co_return {.actions = actions, .isWanted = named.isEmpty() ? std::nullopt : std::optional(named != "none"_L1)};
    } catch (const AIServiceError& error) {
        // After a stop, the error is passed on, so the caller can tell this from a failed request,
        // which gives an empty result.
        if (stop.stop_requested())
            throw;
        logLine(u"[Quorin-Action] Couldn't ask for a missing action: %1"_s.arg(name(error.kind)));
    }
    co_return {};
}

ChatMessage MissingAction::notDone()
{
    return {.role = Role::outcome, .content = qtTrId("chat.notDone"), .forModel = u"Nothing was done."_s};
}
