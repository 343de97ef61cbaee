#pragma once

#include "actions/ActionTerms.h"
#include "dictation/Route.h"

/// What becomes of a request for the user's mail or calendar that Quorin can't carry out yet: the user is led to the
/// window that switches it on or allows it.
namespace ActionOffers {
/// For requests that need something that is switched off. They're carried out once it's on.
Route route();
/// The same for a question in the chat, where the model can't act, but may have seen that it would have to.
void offerInChat(const QString& question, bool isSeenByModel);

/// For an action that no policy covers.
void offerToAllow(ActionProviderType provider);

/// Throws a MissingInputError when a plain command such as "Check my email" can't be carried out, as where there is no
/// mail. That spares the user the wait for a model.
Task<> throwIfImpossible(QString text, std::stop_token stop);
} // namespace ActionOffers
