#include "commands/CommandAnswer.h"

#include "ai/AIServiceError.h"
#include "ai/CurrentAIService.h"
#include "ai/prompts/ReplyKeyword.h"
#include "base/Log.h"
#include "dictation/requests/PhraseSearch.h"
#include "dictation/requests/SpokenRequest.h"
#include "dictation/TargetContext.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

/// Fills in all placeholders in a single pass, so that the inserted text isn't searched for placeholders.
QString filledPrompt(const CustomVoiceCommand& command, const Transcript& transcript)
{
    const QString selection = u"{{selected_text}}"_s;
    const bool lacksSelection = command.requiresSelectedText && !command.promptTemplate.contains(selection);
    const QString promptTemplate = command.promptTemplate + (lacksSelection ? u"\n\n"_s + selection : QString());
    static const QRegularExpression placeholder(uR"(\{\{(selected_text|dictated_text|app_name)\}\})"_s);
    const QHash<QString, QString> values{{u"selected_text"_s, transcript.selection.text},
                                         {u"dictated_text"_s, transcript.text},
                                         {u"app_name"_s, transcript.target.value_or(Application()).name}};
    QString prompt;
    qsizetype previousEnd = 0;
    for (const QRegularExpressionMatch& match : placeholder.globalMatch(promptTemplate)) {
        prompt += promptTemplate.sliced(previousEnd, match.capturedStart() - previousEnd) + values[match.captured(1)];
        previousEnd = match.capturedEnd();
    }
    return prompt + promptTemplate.sliced(previousEnd);
}

/// Adds the user's words to the prompt, because they may ask for more than the phrase: "make this shorter, and add that
/// we close at six".
QString fullRequest(const CustomVoiceCommand& command, const Transcript& transcript)
{
    static const QRegularExpression end(uR"([.!?؟。！？\s]+$)"_s);
    const QString text = QString(transcript.text).remove(end);
    const auto containsAll = [&](const QString& phrase) {
        return Transcript{.text = phrase, .source = transcript.source}.contains(text);
    };
    if (text.isEmpty() || command.needsWords() || std::ranges::any_of(command.triggerPhrases, containsAll))
        return {};
    return u"\n\nThe user has dictated \""_s + text + u"\". If that asks for anything else, do that, too."_s;
}

/// Whether the words may be new text for the selection, such as "We will summarize the results in March". Only the
/// model can decide that.
bool mayBeText(const CustomVoiceCommand& command, const Transcript& transcript)
{
    return transcript.purpose == Transcript::Purpose::unknown && !transcript.selection.isBlank() &&
           !fullRequest(command, transcript).isEmpty() &&
           std::ranges::none_of(command.triggerPhrases,
                                [&](const QString& phrase) { return asksOnlyFor(transcript, phrase); });
}

/// Whether the model says that the words are new text. They must still contain the phrase: if it's gone, the model has
/// only changed the selected text.
bool saysItIsNewText(const QString& reply, const CustomVoiceCommand& command)
{
    const PhraseSearch search({.text = reply});
    return replyKeywordIn(reply, {ReplyKeyword::text}) &&
           std::ranges::any_of(command.triggerPhrases, [&](const QString& phrase) { return search.contains(phrase); });
}

/// The request without the selected text, which may contain any words.
QString requestOf(const CustomVoiceCommand& command, const Transcript& transcript)
{
    return command.promptTemplate + u'\n' + transcript.text;
}

} // namespace

Task<CommandAnswer> answerTo(CustomVoiceCommand command, Transcript transcript, std::stop_token stop)
{
    const bool showsInChat = command.actionType == CommandActionType::showInChat;
    const QString request = filledPrompt(command, transcript) + fullRequest(command, transcript);
    const QString keywordPrompt =
        mayBeText(command, transcript) ? u'\n' + keywordInstructions({ReplyKeyword::text}) : QString();
    const QString prompt = request + keywordPrompt + (showsInChat ? QString() : u"\n\n"_s + askForTextOnly.toString());
    const FormattingContext context{.appName = u"custom-command"_s,
                                    .appType = TextFormat::rawPrompt,
                                    .selectedCode = transcript.selection.text,
                                    .background = Background::personal,
                                    .subjects = {request}};
    try {
        const std::shared_ptr<AIService> service = CurrentAIService::shared().get();
        const QString answer = showsInChat ? co_await service->readableText(prompt, context, stop)
                                           : co_await service->completeText(prompt, context, stop);
        const bool isUserText = !keywordPrompt.isEmpty() && saysItIsNewText(answer, command);
        ReplyText reply{withoutKeyword(answer)};
        if (!showsInChat || isUserText)
            reply = textFromReply(
                reply.text,
                {.original = transcript.selection.isEmpty() || isUserText ? transcript.text : transcript.selection.text,
                 .context = requestOf(command, transcript),
                 .isCode = isCode(transcript.target)});
        if (reply.text.isEmpty())
            throw Error(qtTrId("dictation.emptyReply"));
        co_return {reply, isUserText};
    } catch (const AIServiceError& error) {
        logLine(u"❌ Custom command failed: %1"_s.arg(name(error.kind)));
        if (error.kind != AIServiceError::Kind::cancelled)
            throw;
    }
    co_return {};
}
