#pragma once

#include "actions/ActionProvider.h"
#include "actions/messages/ContactNames.h"

/// Reads chats from a messages database. This system has no way to send into them.
class MessagesActionProvider : public ActionProvider
{
public:
    /// Both may begin with "~/".
    MessagesActionProvider(const QString& database, const QString& contactsFolder);

    /// What it needs to read anything, in words for the user.
    std::optional<QString> missing() const;

    Task<std::optional<QString>> checkAvailability(std::stop_token stop) override;
    /// Refuses everything but reading.
    Task<ActionTarget> settle(ActionRequest request, std::stop_token stop) override;
    Task<ActionResult> execute(ActionRequest request, ActionTarget target, std::stop_token stop) override;

private:
    Task<QString> readMessages(ActionRequest request);

    const QString m_database;
    const QString m_contactsFolder;
    std::optional<ContactNames> m_names; ///< read for the first list of chats
};
