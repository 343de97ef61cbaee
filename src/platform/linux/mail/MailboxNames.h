#pragma once

#include <QString>

/// The names that email programs and servers use for special mailboxes. Only the server knows which ones are marked as
/// special. The functions take a name without the folders above it, and ignore case.
namespace MailboxNames {
bool isInbox(const QString& name);
bool isTrash(const QString& name);
/// Whether this name for the trash could also be the name of a person or a company.
bool mayBePersonName(const QString& name);
bool isSent(const QString& name);
} // namespace MailboxNames
