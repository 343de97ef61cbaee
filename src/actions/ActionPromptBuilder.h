#pragma once

#include "actions/ActionRequest.h"

/// Translates between the user, the model, and the action system.
namespace ActionPromptBuilder {

/// Explains to a model what it can propose, and how. Empty if there's nothing to offer.
QString buildActionSystemPrompt(const QList<ActionProviderType>& availableProviders);
/// An example for the prompt: a similar question, and an answer that proposes an action.
QString example(const QList<ActionProviderType>& availableProviders, const QString& question);
/// The current date and time. Put this text as close to the end of the prompt as possible. Without it, the model would
/// have to guess what "tomorrow at ten" means.
QString currentTime();

/// Finds the actions in a model's answer, in order. They can be in any kind of code block, or plain JSON with the right
/// keys. Ignores quotations from `sourceText`, which the model has read.
QList<ActionRequest> parseActionRequests(const QString& answer, const QString& sourceText = {});
/// Removes the actions from the answer. Empty if the answer had nothing else in it. Actions that may be examples stay,
/// unless `removesExamples` is set.
QString stripActionBlocks(const QString& answer, const QString& sourceText = {}, bool removesExamples = false);
/// Whether the answer has a block that was meant as an action, but can't be read as one. Ignores quotations from
/// `sourceText`.
bool hasUnparsedAction(const QString& answer, const QString& sourceText);
/// The block that a model would use to propose this request.
QString actionBlock(const ActionRequest& request);
/// Whether an unfinished answer has just begun to propose an action. Only searches the latest piece.
bool hasStartedAction(QStringView answer, qsizetype pieceSize);

/// Recognizes simple commands such as "check my calendar", which don't need a model.
std::optional<ActionRequest> detectDirectIntent(const QString& text);
/// Like `detectDirectIntent`, but also works if automation is turned off.
std::optional<ActionRequest> plainCommand(const QString& text);

/// What to show while the request is being carried out.
QString statusMessage(const ActionRequest& request);

} // namespace ActionPromptBuilder
