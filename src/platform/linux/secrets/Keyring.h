#pragma once

#include <QString>

/// The desktop's Secret Service. Its calls block until it answers, and writing may ask the user to unlock it: only for
/// worker threads. What it says of its failures stands in the log.
namespace Keyring {

/// `noKeyring`: the service runs, and would make one for the first secret.
enum class Status { done, notFound, noKeyring, unavailable, noService };

struct Answer
{
    Status status;
    QString value = {};
};

/// Never asks the user.
Answer read(const QString& account);
Status write(const QString& account, const QString& value);
Status remove(const QString& account);
/// Asks the user for the password of a locked keyring, or for a new one where there is none, and waits for the answer.
void unlock();

} // namespace Keyring
