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
/// The contacts in this folder and its subfolders. Skips what can't be read. Blocks.
QList<Contact> inFolder(const QString& folder);
} // namespace Contacts
