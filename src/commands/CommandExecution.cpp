#include "commands/CommandExecution.h"

#include "ai/AIServiceError.h"
#include "ai/CurrentAIService.h"
#include "ai/prompts/AgreedWord.h"
#include "ai/ReplyText.h"
#include "base/Log.h"
#include "base/text/Courtesies.h"
#include "chat/explanation/ExplanationController.h"
#include "commands/CustomCommandManager.h"
#include "dictation/requests/MissingInputError.h"
#include "dictation/requests/PhraseSearch.h"
#include "dictation/requests/RequestClassifiers.h"
#include "dictation/requests/SpokenOrder.h"
#include "dictation/TargetContext.h"
#include "dictation/TextDelivery.h"
#include "platform/ApplicationList.h"
#include "platform/Pasteboard.h"

#include <algorithm>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

bool isMeantFor(const CustomVoiceCommand& command, const std::optional<Application>& target)
{
    if (!command.targetApps || command.targetApps->isEmpty())
        return true;
    return target && ApplicationList::contains(command.targetApps->join(u','), *target);
}

bool lacksSelection(const CustomVoiceCommand& command, const Transcript& transcript)
{
    return command.requiresSelectedText && transcript.selection.trimmed().isEmpty();
}

/// "Summarize this email." What says more than the phrase, such as "Proofread the contract before Friday", is an order
/// only where there is something to work on.
bool isLittleMoreThan(const QString& phrase, const Transcript& transcript)
{
    const auto countOfWords = [](const QString& text) { return withoutCourtesies(text).simplified().count(u' ') + 1; };
    return transcript.source == Transcript::Source::typed || transcript.purpose == Transcript::Purpose::request ||
           countOfWords(transcript.text) <= countOfWords(phrase) + 2;
}

/// "Summarize my emails" asks for no selection. "Polish my email" does, where that is the phrase.
bool isAboutOwnThings(const CustomVoiceCommand& command, const Transcript& transcript)
{
    const auto namesThem = [](const QString& phrase) { return RequestClassifiers::isAboutOwnThings({.text = phrase}); };
    return lacksSelection(command, transcript) && RequestClassifiers::isAboutOwnThings(transcript) &&
           std::ranges::none_of(command.triggerPhrases, namesThem);
}

/// In one pass: what is put in is not searched for placeholders.
QString filled(const QString& promptTemplate, const Transcript& transcript)
{
    static const QRegularExpression placeholder(uR"(\{\{(selected_text|dictated_text|app_name)\}\})"_s);
    const QHash<QString, QString> values{{u"selected_text"_s, transcript.selection},
                                         {u"dictated_text"_s, transcript.text},
                                         {u"app_name"_s, transcript.target.value_or(Application()).name}};
    QString prompt;
    qsizetype done = 0;
    for (const QRegularExpressionMatch& match : placeholder.globalMatch(promptTemplate)) {
        prompt += promptTemplate.sliced(done, match.capturedStart() - done) + values[match.captured(1)];
        done = match.capturedEnd();
    }
    return prompt + promptTemplate.sliced(done);
}

/// What the user says may ask for more than the phrase: "make this shorter, and add that we close at six".
QString allThatIsAsked(const CustomVoiceCommand& command, const Transcript& transcript)
{
    static const QRegularExpression end(uR"([.!?؟。！？\s]+$)"_s);
    const QString words = QString(transcript.text).remove(end);
    const auto holdsAll = [&](const QString& phrase) {
        return Transcript{.text = phrase, .source = transcript.source}.contains(words);
    };
    if (words.isEmpty() || command.promptTemplate.contains(u"{{dictated_text}}"_s) ||
        std::ranges::any_of(command.triggerPhrases, holdsAll))
        return {};
    // "We will summarize the results in March" takes the selection's place. Only the model can tell.
    const bool mayBeText =
        transcript.purpose == Transcript::Purpose::unknown && !transcript.selection.trimmed().isEmpty();
    return u"\n\nThe user ordered this with the dictation \""_s + words +
           u"\". If it asks for more, do that as well."_s +
           (mayBeText ? u'\n' + agreementOn({AgreedWord::text}) : QString());
}

/// Without the selection, which may hold any words.
QString orderOf(const CustomVoiceCommand& command, const Transcript& transcript)
{
    return command.promptTemplate + u'\n' + transcript.text;
}

struct Answer
{
    QString text = {}; ///< empty when the user cancelled it
    bool isOwnText = false;
};

/// Throws an Error when the model fails or answers nothing, and when half an answer would be pasted or copied unseen.
Task<Answer> answerTo(CustomVoiceCommand command, Transcript transcript, std::stop_token stop)
{
    const bool isShown = command.actionType == CommandActionType::showInChat;
    const QString order = filled(command.promptTemplate, transcript) + allThatIsAsked(command, transcript);
    const QString prompt = order + (isShown ? QString() : u"\n\n"_s + askForTextAlone.toString());
    const FormattingContext context{.appName = u"custom-command"_s,
                                    .appType = TextFormat::rawPrompt,
                                    .background = Background::personal,
                                    .subject = order};
    try {
        const std::shared_ptr<AIService> service = CurrentAIService::shared().get();
        QString answer = isShown ? co_await service->readableText(prompt, context, stop)
                                 : co_await service->wholeText(prompt, context, stop);
        const bool isOwnText = agreedWordIn(answer, {AgreedWord::text}).has_value();
        if (!isShown || isOwnText)
            answer = textOfReply(
                withoutAgreedWord(answer),
                {.original = transcript.selection.isEmpty() || isOwnText ? transcript.text : transcript.selection,
                 .order = orderOf(command, transcript),
                 .isCode = isCode(createFormattingContext(transcript.target, transcript.text))});
        if (answer.isEmpty())
            throw Error(qtTrId("dictation.emptyReply"));
        co_return {answer, isOwnText};
    } catch (const AIServiceError& error) {
        logLine(u"❌ Custom command failed: %1"_s.arg(name(error.kind)));
        if (error.kind != AIServiceError::Kind::cancelled)
            throw;
    }
    co_return {};
}

ExplanationStyle styleFor(const CustomVoiceCommand& command, const Transcript& transcript)
{
    ExplanationStyle style = ExplanationStyle::forText();
    style.isProse = !isIDEApp(transcript.target);
    if (!command.name.trimmed().isEmpty())
        style.windowTitle = command.name;
    if (command.id == CustomVoiceCommand::summarizeId)
        style.explanationHeaderTitle = qtTrId("explanation.summary");
    return style;
}

} // namespace

std::optional<CustomVoiceCommand> CommandExecution::matchCustomCommand(const QList<CustomVoiceCommand>& commands,
                                                                       const Transcript& transcript)
{
    const PhraseSearch search(transcript);
    const bool isForPerson = isForSomeone(transcript);
    const bool isOverSelection = !transcript.selection.trimmed().isEmpty();
    for (const CustomVoiceCommand& command : commands) {
        const auto isOrdered = [&](const QString& phrase) {
            if (lacksSelection(command, transcript) && (isForPerson || !isLittleMoreThan(phrase, transcript)))
                return false;
            return search.contains(phrase) && ((isOverSelection && !isForPerson) || isOrder(transcript, phrase));
        };
        if (std::ranges::any_of(command.triggerPhrases, isOrdered) && isMeantFor(command, transcript.target) &&
            !isAboutOwnThings(command, transcript))
            return command;
    }
    return {};
}

bool CommandExecution::isForChat(const QList<CustomVoiceCommand>& commands, const Transcript& transcript)
{
    const auto isOrdered = [&](const QString& phrase) { return isOrder(transcript, phrase); };
    return !isForSomeone(transcript) && std::ranges::any_of(commands, [&](const CustomVoiceCommand& command) {
        return std::ranges::any_of(command.triggerPhrases, isOrdered) && isMeantFor(command, transcript.target) &&
               isAboutOwnThings(command, transcript);
    });
}

Task<bool> CommandExecution::processCustomCommand(CustomVoiceCommand command, Transcript transcript,
                                                  std::stop_token stop)
{
    if (command.promptTemplate.trimmed().isEmpty())
        throw MissingInputError(qtTrId("customCommands.noPrompt.title"), qtTrId("customCommands.noPrompt.message"));
    if (lacksSelection(command, transcript))
        throw MissingInputError::noText();

    const auto [answer, isOwnText] = co_await answerTo(command, transcript, stop);
    if (answer.isEmpty() || stop.stop_requested())
        co_return false;

    switch (isOwnText ? CommandActionType::paste : command.actionType) {
    case CommandActionType::showInChat:
        ExplanationController::shared().showExplanation(transcript.selection, answer, transcript.asked,
                                                        styleFor(command, transcript));
        co_return false;
    case CommandActionType::paste:
        co_return co_await TextDelivery::shared().pasteResult(TextDelivery::shared().fitted(transcript, answer),
                                                              transcript.target, transcript.asked,
                                                              TextDelivery::Way::editorOrKeys, stop);
    case CommandActionType::copyToClipboard:
        if (!co_await Pasteboard::shared().setText(answer))
            throw Error(qtTrId("customCommands.copyFailed"));
        co_return true;
    }
}

Route CommandExecution::route(const CustomCommandManager& store)
{
    const auto match = [&store](const Transcript& transcript) {
        return matchCustomCommand(store.enabledCommands(), transcript);
    };
    return {.matches = [match](const Transcript& transcript) { return match(transcript).has_value(); },
            .handle =
                [match](Transcript transcript, std::stop_token stop) {
                    return processCustomCommand(match(transcript).value(), transcript, std::move(stop));
                }};
}
