#include "dictation/AIFormatter.h"

#include "ai/CurrentAIService.h"
#include "ai/prompts/Instruction.h"
#include "ai/prompts/RewriteAction.h"
#include "ai/prompts/TextRequest.h"
#include "base/Log.h"
#include "base/text/Words.h"
#include "dictation/DictationCheck.h"
#include "dictation/requests/RequestedAction.h"
#include "dictation/TargetContext.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;
using AIFormatter::Result;

namespace {
Transcript::Purpose purposeOf(ReplyKeyword word)
{
    using enum Transcript::Purpose;
    return word == ReplyKeyword::question ? question : word == ReplyKeyword::action ? action : request;
}

/// Replaces "new paragraph" or "new line" with a line break if the user said it before or after their text, where a
/// model would drop it. "Add a new paragraph" is text. What follows begins with a capital letter.
QString withLineBreaks(QString text)
{
    constexpr auto options = QRegularExpression::CaseInsensitiveOption;
    static const QRegularExpression paragraph(
        uR"(^new paragraphs[.,]?$|^new paragraph\b[.,:]?\s*|(?:,|(?<=[.!?]))\s+new paragraph[.,]?$)"_s, options);
    static const QRegularExpression line(uR"(^new line(?:[.,:]\s*|$)|(?:,|(?<=[.!?]))\s+new line[.,]?$)"_s, options);
    text.replace(paragraph, u"\n\n"_s).replace(line, u"\n"_s);
    const auto first = std::ranges::find_if_not(text, [](QChar c) { return c.isSpace(); });
    if (first != text.begin() && first != text.end())
        *first = first->toUpper();
    return text;
}

/// Whether the request sounds like one for email or the calendar, but a different text was written.
bool isActionMissing(const QString& text, Transcript transcript, const FormattingContext& context)
{
    transcript.purpose = Transcript::Purpose::request;
    return context.replyKeywords.contains(ReplyKeyword::request) && asksForAction(transcript) &&
           !text.contains(u'\n') && !haveSameWords(text, transcript.text);
}

/// Whether the model may only claim to have done what the user typed. In a notes app or an editor, such a text is a
/// note or code.
bool mayBeClaim(const QString& text, const Transcript& transcript, const FormattingContext& context)
{
    return context.replyKeywords.contains(ReplyKeyword::action) && transcript.selection.isBlank() &&
           context.appType.kind != TextFormat::notes && !isCode(context) && mayBeClaim(text, transcript.text);
}

/// Asks the model whether the user wanted this text, or wanted something done that the text only claims was done. Empty
/// if that remains unclear.
Task<std::optional<ReplyKeyword>> intendedReply(QString text, QString request, FormattingContext context,
                                                std::shared_ptr<AIService> service, std::stop_token stop)
{
    QStringList otherKeywords;
    for (const ReplyKeyword word : context.replyKeywords)
        otherKeywords << spelling(word).toString();
    context.followUp = uR"(

Your reply: %1

This reply will only be written into the user's document. Nothing has been sent, added, changed, or deleted. If the user wanted a text, reply with only the word %2. If the user wanted you to do something, reply with only the word for that: %3.)"_s
                           .arg(text, spelling(ReplyKeyword::text), otherKeywords.join(u" or "));
    context.maxAnswerLength = 100;
    try {
        const AIReply reply = co_await service->reply(request, context, stop);
        const auto word = replyKeywordIn(reply.text, QList{ReplyKeyword::text} + context.replyKeywords);
        logLine(u"Asked whether an answer is a text: %1"_s.arg(word ? spelling(*word) : QStringView(u"unclear")));
        co_return word;
    } catch (const AIServiceError& error) {
        logLine(u"Couldn't ask whether an answer is a text: %1"_s.arg(name(error.kind)));
    }
    co_return std::nullopt;
}
} // namespace

Task<Result> AIFormatter::finishedText(Transcript transcript, FormattingContext context, std::stop_token stop)
{
    const bool isForCode = isCode(context);
    if (transcript.source == Transcript::Source::spoken && transcript.selection.isBlank() && !isForCode)
        transcript.text = withLineBreaks(transcript.text);
    if (transcript.text.trimmed().isEmpty()) // the user only wanted a new paragraph
        co_return {.reply = {.text = transcript.text}};
    context.mayNameText =
        transcript.source == Transcript::Source::typed && transcript.purpose != Transcript::Purpose::text;
    const std::shared_ptr<AIService> service = CurrentAIService::shared().get();
    // If the user has said that the words are a request, the model doesn't have to decide what they're for.
    const bool isChange = transcript.purpose == Transcript::Purpose::request && !transcript.selection.isBlank() &&
                          !transcript.isForTerminal();
    QString prompt = transcript.text.trimmed();
    if (isChange) {
        const QString& selected = transcript.selection.text;
        prompt = RewriteAction::buildRewritePrompt(selected, {RewriteAction::custom, transcript.text}) + u' ' +
                 askForTextOnly.toString();
        context.appType = TextFormat::rawPrompt;
        context.subjects = {transcript.text + u'\n' + selected};
    }
    const AIReply reply = co_await service->reply(prompt, context, stop);
    const std::optional<ReplyKeyword> word = replyKeywordIn(reply.text, context.replyKeywords);
    if (word == ReplyKeyword::change) // there's no changed text, but the words themselves may have been meant as text
        co_return {.reply = {.text = transcript.text, .isDoubtful = true}};
    if (word && word != ReplyKeyword::text)
        co_return {.purpose = purposeOf(*word)};
    ReplyText written =
        textFromReply(withoutKeyword(reply.text), {.original = transcript.text,
                                                   .context = transcript.selection.text,
                                                   .appliesToSelection = !transcript.selection.isBlank(),
                                                   .isCode = isForCode});
    QString& text = written.text;
    // For a typed "packing list for Berlin," the list isn't an addition.
    const bool isDictation =
        transcript.source == Transcript::Source::spoken && keepsDictatedWords(transcript.text, context);
    if (isDictation && transcript.selection.isBlank())
        text = withoutAdditions(text, transcript.text);
    written.isDoubtful = written.isDoubtful || (isDictation && differsFromDictation(text, transcript));
    if (isDictation && (reply.isCutOff || written.isDoubtful) && transcript.canPasteVerbatim()) {
        logLine(u"Pasting the dictation as it was heard, because the model wrote something else"_s);
        co_return {.reply = {.text = transcript.text, .isDoubtful = transcript.selection.isUnread}};
    }
    if (reply.isCutOff || text.isEmpty())
        throw AIServiceError(AIServiceError::Kind::other,
                             reply.isCutOff ? qtTrId("aiService.cutOff") : qtTrId("dictation.emptyReply"));
    text = QString(transcript.text).replace(transcript.text.trimmed(), text); // the reply has lost these line breaks
    // Small models may answer "Put lunch with Tom on Friday" with "It's in your calendar" instead of a reply keyword.
    // In the user's document, that would look as if Quorin had added the appointment.
    const bool isMissing = isActionMissing(text, transcript, context);
    if (isMissing || mayBeClaim(text, transcript, context)) {
        const std::optional<ReplyKeyword> meant = co_await intendedReply(text, transcript.text, context, service, stop);
        if (meant ? meant != ReplyKeyword::text : isMissing)
            co_return {.purpose = purposeOf(meant.value_or(ReplyKeyword::action))};
    }
    const bool isRepeated = context.appType.kind != TextFormat::terminal &&
                            isRequestRepeated(text, transcript, word == ReplyKeyword::text, service->isSmallModel());
    written.isDoubtful = written.isDoubtful || (isRepeated && isChange);
    co_return {.reply = written,
               .lacksKnowledge = reply.lacksKnowledge && asksForText(transcript.text),
               .isRequestRepeated = isRepeated && !isChange};
}
