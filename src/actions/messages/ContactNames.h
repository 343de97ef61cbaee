#pragma once

#include "platform/Contacts.h"

#include <QHash>

/// Replaces phone numbers and email addresses with the names of the user's contacts.
class ContactNames
{
public:
    explicit ContactNames(const QList<Contact>& contacts);

    std::optional<QString> resolveContactName(const QString& handle) const;
    /// Returns the chat's own name, otherwise the contact's name, otherwise the phone number or address.
    QString bestName(const QString& displayName, const QString& chatIdentifier) const;

private:
    QHash<QString, QString> m_names; ///< by phone number (only digits and plus signs), or by email address in lowercase
};
