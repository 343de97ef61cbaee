/*
 * Decides whether a transcript asks for one of the user's commands, and carries the command out.
 * Matching combines the phrase, the target application and the selection; isForChat uses the same
 * helpers to recognize requests that belong to the chat instead. Running a command checks its
 * input, waits for answerTo, and then shows, pastes or copies the reply. The functions keep no
 * state, and route ties matching and running to the commands of a store.
 */
#include "commands/CommandExecution.h"

#include "chat/explanation/ExplanationController.h"
#include "commands/CommandAnswer.h"
#include "commands/CustomCommandManager.h"
#include "dictation/PasteManager.h"
#include "dictation/requests/MissingInputError.h"
#include "dictation/requests/PhraseSearch.h"
#include "dictation/requests/RequestClassifiers.h"
#include "dictation/requests/SpokenRequest.h"
#include "dictation/TargetContext.h"
#include "platform/ApplicationList.h"

#include <algorithm>

namespace {

// A missing or empty list means that the command works everywhere. A command with a list never
// applies if the target is unknown.
bool appliesToTarget(const CustomVoiceCommand& command, const std::optional<Application>& target)
{
    if (!command.targetApps || command.targetApps->isEmpty())
        return true;
    return target && ApplicationList::contains(command.targetApps->join(u','), *target);
}

bool lacksSelection(const CustomVoiceCommand& command, const Transcript& transcript)
{
    return command.requiresSelectedText && transcript.selection.isBlank();
}

/// "Summarize my emails" doesn't need selected text. "Polish my email" does if that's the command's phrase.
bool isAboutPersonalData(const CustomVoiceCommand& command, const Transcript& transcript)
{
    // Each phrase is classified as if the user had dictated it alone. If a phrase itself mentions
    // personal data, the command is meant for such text, and the request isn't left to the chat.
    const auto mentionsThem = [](const QString& phrase) {
        return RequestClassifiers::isAboutPersonalData({.text = phrase});
    };
    return lacksSelection(command, transcript) && RequestClassifiers::isAboutPersonalData(transcript) &&
           std::ranges::none_of(command.triggerPhrases, mentionsThem);
}

ExplanationStyle styleFor(const CustomVoiceCommand& command, const Transcript& transcript)
{
    ExplanationStyle style = ExplanationStyle::forText();
    // Outside an IDE, the selected text is treated as prose.
    style.isProse = !isIDEApp(transcript.target);
    if (!command.name.trimmed().isEmpty())
        style.windowTitle = command.name;
    // Compares the ID rather than the name, so the heading stays right after the user renames the
    // command.
    if (command.id == CustomVoiceCommand::summarizeId)
        style.explanationHeaderTitle = qtTrId("explanation.summary");
    return style;
}

} // namespace

std::optional<CustomVoiceCommand> CommandExecution::matchCustomCommand(const QList<CustomVoiceCommand>& commands,
                                                                       const Transcript& transcript)
{
    const PhraseSearch search(transcript);
    const bool isForRecipient = isCorrespondence(transcript);
    // With selected text that isn't part of a message to a person, the phrase may be anywhere in
    // the words. Otherwise, asksFor has to confirm it.
    const bool appliesToSelection = !transcript.selection.isBlank();
    // The first match wins, so the order of the list is the priority when several commands share a
    // phrase.
    for (const CustomVoiceCommand& command : commands) {
        const auto matchesRequest = [&](const QString& phrase) {
            // In Quorin's chat, "Summarize that" is about the last answer.
            if (lacksSelection(command, transcript) && (isForRecipient || isOwnWindow(transcript.target) ||
                                                        (transcript.mayBeText() && !asksOnlyFor(transcript, phrase))))
                return false;
            return search.contains(phrase) && ((appliesToSelection && !isForRecipient) || asksFor(transcript, phrase));
        };
        if (std::ranges::any_of(command.triggerPhrases, matchesRequest) &&
            appliesToTarget(command, transcript.target) && !isAboutPersonalData(command, transcript))
            return command;
    }
    return {};
}

bool CommandExecution::isForChat(const QList<CustomVoiceCommand>& commands, const Transcript& transcript)
{
    // Unlike matchCustomCommand, this always needs asksFor: finding the phrase somewhere in the
    // text isn't enough.
    const auto matchesRequest = [&](const QString& phrase) { return asksFor(transcript, phrase); };
    return !isCorrespondence(transcript) && std::ranges::any_of(commands, [&](const CustomVoiceCommand& command) {
        return std::ranges::any_of(command.triggerPhrases, matchesRequest) &&
               appliesToTarget(command, transcript.target) && isAboutPersonalData(command, transcript);
    });
}

Task<bool> CommandExecution::processCustomCommand(CustomVoiceCommand command, Transcript transcript,
                                                  std::stop_token stop)
{
    // Both checks come before the model is asked, so a command that can't work fails at once with
    // a message about what is missing.
    if (command.promptTemplate.trimmed().isEmpty())
        throw MissingInputError(qtTrId("customCommands.noPrompt.title"), qtTrId("customCommands.noPrompt.message"));
    if (lacksSelection(command, transcript))
        throw MissingInputError::noText();

    // The reply is empty here only after a cancellation, because answerTo throws if the model's
    // answer has no text.
    const auto [reply, isUserText] = co_await answerTo(command, transcript, stop);
    // The user may also have canceled after the answer arrived. Then nothing may be shown or
    // pasted anymore.
    if (reply.text.isEmpty() || stop.stop_requested())
        co_return false;

    // New text from the user is pasted whatever the command's action is. If "We will summarize the
    // results in March" matches a command that shows its answer in the chat, the sentence still
    // replaces the selection.
    switch (isUserText ? CommandActionType::paste : command.actionType) {
    case CommandActionType::showInChat:
        ExplanationController::shared().showExplanation(transcript.selection.text, reply.text, transcript.attention,
                                                        styleFor(command, transcript));
        // Showing an answer counts as false, because nothing was pasted or copied.
        co_return false;
    case CommandActionType::paste:
        // Has to be set before the call, which receives the transcript with these instructions.
        transcript.instructions = command.promptTemplate;
        co_return co_await PasteManager::pasteReply(transcript, reply, stop);
    case CommandActionType::copyToClipboard:
        co_return co_await PasteManager::pasteReply(transcript, reply, stop, TextDelivery::Way::clipboard);
    }
}

// The route keeps a reference to the store, which must outlive it. Commands are looked up at each
// call, so changes to the store take effect without a new route.
Route CommandExecution::route(const CustomCommandManager& store)
{
    const auto match = [&store](const Transcript& transcript) {
        return matchCustomCommand(store.enabledCommands(), transcript);
    };
    return {.matches = [match](const Transcript& transcript) { return match(transcript).has_value(); },
            .handle =
                [match](Transcript transcript, std::stop_token stop) {
                    // Matches again instead of remembering the earlier result. This relies on the
                    // route having just matched the same transcript, because value() throws if
                    // there's no command.
                    return processCustomCommand(match(transcript).value(), transcript, std::move(stop));
                }};
}
