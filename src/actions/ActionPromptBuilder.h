#pragma once

#include "actions/ActionRequest.h"

/// The words between the user, the model and the action system.
namespace ActionPromptBuilder {

/// Tells a model what it may propose, and how. Empty when there is nothing to offer.
QString buildActionSystemPrompt(const QList<ActionProviderType>& availableProviders);
/// Goes with it, as far to the end of the prompt as possible: without it "tomorrow at ten" is the model's guess.
QString presentTime();

/// The actions in a model's answer, in their order: in blocks of any kind, or as bare JSON with the agreed keys. What
/// stands in the texts that the model has `read` is a quotation.
QList<ActionRequest> parseActionRequests(const QString& answer, const QString& read = {});
/// The answer without them; empty when it held nothing else. Those that may be examples stay until they are done.
QString stripActionBlocks(const QString& answer, const QString& read = {}, bool areDone = false);
/// Whether it has a block that was meant as an action and can't be read as one. What the model has `read` isn't.
bool holdsUnreadAction(const QString& answer, const QString& read);
/// The block with which a model would have proposed this.
QString blockOf(const ActionRequest& request);
/// Whether a growing answer has begun to propose something with its latest piece, which alone is searched.
bool hasBegunAction(QStringView answer, qsizetype pieceSize);

/// The request behind a plain command such as "check my calendar", which needs no model.
std::optional<ActionRequest> detectDirectIntent(const QString& text);
/// The same while automation is switched off.
std::optional<ActionRequest> plainCommand(const QString& text);

/// What is shown while the request runs.
QString statusMessage(const ActionRequest& request);

} // namespace ActionPromptBuilder
