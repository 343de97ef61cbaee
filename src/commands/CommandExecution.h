#pragma once

#include "commands/CustomVoiceCommand.h"
#include "dictation/Route.h"

class CustomCommandManager;

/// Finds the command that a transcript asks for, and runs it.
namespace CommandExecution {

/// Returns the first command that has a phrase in the text and isn't limited to other applications.
///
/// If the text is a message to a person, or nothing is selected, it must begin with the phrase. If the command needs
/// selected text and there's none, the text must also be little more than the phrase, and not be about the user's own
/// emails or calendar: the chat handles those if automation is on.
std::optional<CustomVoiceCommand> matchCustomCommand(const QList<CustomVoiceCommand>& commands,
                                                     const Transcript& transcript);

/// Whether the text asks for what one of the commands does, but with the user's emails or calendar: "Give me a summary
/// of my inbox".
bool isForChat(const QList<CustomVoiceCommand>& commands, const Transcript& transcript);

/// Asks the model, and then pastes, copies, or shows the answer. Returns true if it was pasted or copied.
///
/// `transcript.text` has the user's words, and is empty if they clicked the command. If the model says that these words
/// aren't a request, they replace the selected text. Throws a `MissingInputError` if the command has no prompt or needs
/// selected text, and an `Error` if the model fails.
Task<bool> processCustomCommand(CustomVoiceCommand command, Transcript transcript, std::stop_token stop);

/// Combines these functions into a `Route` for the enabled commands in a store.
Route route(const CustomCommandManager& store);

} // namespace CommandExecution
