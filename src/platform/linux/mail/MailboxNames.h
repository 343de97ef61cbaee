#pragma once

#include <QString>

/// How mail programs and servers call the mailboxes that have a purpose. Where one is marked as such, only the server
/// knows it. Each takes a name without the folders above it, in any letter case.
namespace MailboxNames {
bool isInbox(const QString& name);
bool isTrash(const QString& name);
/// Of a name for the trash: whether it is a person's or a company's as well.
bool isAlsoSomebody(const QString& name);
bool isSent(const QString& name);
} // namespace MailboxNames
