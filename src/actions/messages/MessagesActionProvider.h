#pragma once

#include "actions/ActionProvider.h"
#include "actions/messages/ContactNames.h"

/// Reads chats from a message database. Sending isn't possible on Linux.
class MessagesActionProvider : public ActionProvider
{
public:
    /// Both paths may begin with "~/".
    MessagesActionProvider(const QString& database, const QString& contactsFolder);

    /// Returns a message for the user if the chats can't be read.
    std::optional<QString> problem() const;

    Task<std::optional<QString>> checkAvailability(std::stop_token stop) override;
    /// Refuses everything except reading.
    Task<ActionTarget> resolve(ActionRequest request, std::stop_token stop) override;
    Task<ActionResult> execute(ActionRequest request, ActionTarget target, std::stop_token stop) override;

private:
    Task<QString> readMessages(ActionRequest request);

    const QString m_database;
    const QString m_contactsFolder;
    std::optional<ContactNames> m_names; ///< loaded when the chats are first listed
};
