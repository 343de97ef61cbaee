#pragma once

#include <QStringList>

struct Contact
{
    QString givenName = {};
    QString familyName = {};
    QString nickname = {};
    QStringList phoneNumbers = {};
    QStringList emailAddresses = {};
};

namespace Contacts {
/// The user's address book in this folder and below it. What can't be read is left out. Blocks.
QList<Contact> inFolder(const QString& folder);
} // namespace Contacts
