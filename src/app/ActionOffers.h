#pragma once

#include "actions/ActionTerms.h"
#include "dictation/Route.h"

/// Handles requests that need the user's email or calendar while Quorin isn't allowed to use them: offers to open the
/// window where the user can change that.
namespace ActionOffers {
/// The route for requests that need a service that is turned off. They're performed once it's on.
Route route();
/// Does the same for a question in the chat.
void offerInChat(const QString& question);
/// Opens the Setup Wizard for a question in the chat, and performs the request afterward.
void setUp(const QString& question);

/// For an action that no policy covers: offers to open the window where the user can allow it.
void offerToAllow(ActionProviderType provider);

/// Throws a MissingInputError if a simple command such as "Check my email" can't work, for example because there's no
/// mailbox. The user then doesn't have to wait for a model.
Task<> throwIfImpossible(QString text, std::stop_token stop);
} // namespace ActionOffers
