#pragma once

#include "actions/ActionRequest.h"
#include "base/Task.h"
#include "chat/ChatMessage.h"

#include <functional>

/// Small models sometimes only claim to have done something: "I've scheduled the call." Nobody would find out before
/// the call, so Quorin asks the model for the missing action.
namespace MissingAction {
/// `asksForAction` tells whether words ask for something in the user's email or calendar.
void setRecognizer(std::function<bool(const QString& words)> asksForAction);

/// Whether an action may be missing from this answer to the last of the turns: the user's words ask for one, or
/// continue an earlier request ("At ten."), or the answer only repeats them. With `isSure`, they have to do more than
/// follow an earlier action.
bool isLikely(const QList<ChatMessage>& turns, const QString& answer, bool isSure = false);

struct Found
{
    QList<ActionRequest> actions = {};
    std::optional<bool> isWanted = {}; ///< whether the user has asked for an action, if the model says so
};
/// Asks the model about its answer to this prompt. The new prompt begins with the old one, so that a local model can
/// use its cache. For `read`, see `ChatActions::extractActions`. Only fails if `stop` is triggered.
Task<Found> find(QString prompt, QString answer, QString read, std::stop_token stop);

/// Says below an answer that nothing was done.
ChatMessage notDone();
} // namespace MissingAction
