#pragma once

#include "platform/Contacts.h"

#include <QHash>

/// Puts the names of the user's contacts in the place of phone numbers and addresses.
class ContactNames
{
public:
    explicit ContactNames(const QList<Contact>& contacts);

    std::optional<QString> resolveContactName(const QString& handle) const;
    /// The chat's own name, else that of the contact, else the handle.
    QString bestName(const QString& displayName, const QString& chatIdentifier) const;

private:
    QHash<QString, QString> m_names; ///< by a number's digits and plus signs, and by an address in lower case
};
