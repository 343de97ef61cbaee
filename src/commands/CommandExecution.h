#pragma once

#include "commands/CustomVoiceCommand.h"
#include "dictation/Route.h"

class CustomCommandManager;

/// Finds the command that a transcript asks for, and runs it.
namespace CommandExecution {

/// Returns the first command that has a phrase in the text, and isn't limited to other applications. If the text is for
/// a person or nothing is selected, it must begin with the phrase. If a command needs selected text and there's none,
/// the text must be little more than the phrase, and must not be about the user's own emails and calendar, which the
/// chat handles if automation is on.
std::optional<CustomVoiceCommand> matchCustomCommand(const QList<CustomVoiceCommand>& commands,
                                                     const Transcript& transcript);

/// Whether the text asks for what one of the commands does, but with the user's emails or calendar: "Give me a summary
/// of my inbox".
bool isForChat(const QList<CustomVoiceCommand>& commands, const Transcript& transcript);

/// Asks the model, and then pastes, copies, or shows the answer. If the model says that the words aren't a request,
/// they replace the selected text. After a click, the transcript's text is empty. Throws a `MissingInputError` if
/// there's no prompt or the selected text is missing, and an `Error` if the model fails. Returns true if the answer was
/// pasted or copied.
Task<bool> processCustomCommand(CustomVoiceCommand command, Transcript transcript, std::stop_token stop);

/// Combines these functions into a `Route` for the enabled commands in a store.
Route route(const CustomCommandManager& store);

} // namespace CommandExecution
