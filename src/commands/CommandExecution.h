#pragma once

#include "commands/CustomVoiceCommand.h"
#include "dictation/Route.h"

class CustomCommandManager;

/// Finds the command that a transcript asks for, and runs it.
namespace CommandExecution {

/// The first command that is meant for the transcript's target and has a phrase in its text. What is said to a person,
/// or without a selection, must begin with the phrase. Where a command needs a selection and there is none, it must
/// say little else, and is never meant for the user's own mails and appointments while automation is on.
std::optional<CustomVoiceCommand> matchCustomCommand(const QList<CustomVoiceCommand>& commands,
                                                     const Transcript& transcript);

/// Whether the words order what one of the commands does, but with those mails and appointments: "Give me a summary of
/// my inbox".
bool isForChat(const QList<CustomVoiceCommand>& commands, const Transcript& transcript);

/// Asks the model, and pastes, copies or shows the answer. Where the model says that the words over a selection are no
/// order, they take its place. For a click, the transcript has no text. Throws a `MissingInputError` without a prompt
/// or a needed selection, and an `Error` when the model fails. True when the answer was pasted or copied.
Task<bool> processCustomCommand(CustomVoiceCommand command, Transcript transcript, std::stop_token stop);

/// Both, for the enabled commands of a store.
Route route(const CustomCommandManager& store);

} // namespace CommandExecution
