#include "platform/linux/secrets/LinuxSecretStore.h"

#include "base/AppPaths.h"
#include "base/Log.h"
#include "platform/linux/secrets/Keyring.h"

#include <algorithm>
#include <QDBusConnection>
#include <QDBusServiceWatcher>
#include <QPointer>

using namespace Qt::StringLiterals;

namespace {
/// False when it doesn't take all, or another Quorin's are there: they may be the keys to its data. `mayMakeOne` asks
/// the user for a keyring where there is none.
bool copyToKeyring(const QJsonObject& secrets, bool mayMakeOne)
{
    QStringList missing;
    for (const QString& account : secrets.keys()) {
        const Keyring::Answer there = Keyring::read(account);
        if (there.status == Keyring::Status::notFound || (mayMakeOne && there.status == Keyring::Status::noKeyring))
            missing << account;
        else if (there.status != Keyring::Status::done || there.value != secrets[account].toString())
            return false;
    }
    return std::ranges::all_of(missing, [&](const QString& account) {
        const QString value = secrets[account].toString();
        return Keyring::write(account, value) == Keyring::Status::done && Keyring::read(account).value == value;
    });
}
} // namespace

std::unique_ptr<SecretStore> SecretStore::forThisDesktop()
{
    return std::make_unique<LinuxSecretStore>(AppPaths::supportDirectory() + "/secrets.json"_L1);
}

LinuxSecretStore::LinuxSecretStore(const QString& filePath) : m_file(filePath)
{
    const QString service = u"org.freedesktop.secrets"_s;
    QDBusConnection bus = QDBusConnection::sessionBus();
    // Not PropertiesChanged: the keyring doesn't send it for the first unlocking after it has started.
    bus.connect(service, u"/org/freedesktop/secrets"_s, u"org.freedesktop.Secret.Service"_s, u"CollectionChanged"_s,
                this, SLOT(tryAgain()));
    const auto* watcher = new QDBusServiceWatcher(service, bus, QDBusServiceWatcher::WatchForRegistration, this);
    connect(watcher, &QDBusServiceWatcher::serviceRegistered, this, &LinuxSecretStore::tryAgain);
    tryAgain();
}

Task<Secret> LinuxSecretStore::read(QString account)
{
    const Secret secret = co_await lookUp(account);
    if (secret.status == Secret::Status::unavailable)
        m_missed = account;
    co_return secret;
}

Task<Secret> LinuxSecretStore::lookUp(QString account)
{
    if (m_file.allowsKeyring()) {
        const Keyring::Answer answer = co_await onWorker([account] { return Keyring::read(account); });
        if (answer.status == Keyring::Status::done && m_file.chooseKeyring())
            co_return Secret{Secret::Status::found, answer.value};
        if (answer.status == Keyring::Status::notFound)
            co_return Secret{Secret::Status::notFound, {}};
        if (answer.status != Keyring::Status::noService && answer.status != Keyring::Status::noKeyring)
            co_return Secret{};
    }
    co_return m_file.read(account); // it knows whether there has been a keyring
}

Task<bool> LinuxSecretStore::write(QString account, QString value)
{
    if (m_file.allowsKeyring()) {
        const Keyring::Status status = co_await onWorker([account, value] { return Keyring::write(account, value); });
        const bool stored = status == Keyring::Status::done && m_file.chooseKeyring();
        if (status != Keyring::Status::noService)
            co_return stored;
    }
    const bool stored = m_file.write(account, value);
    if (stored && !m_isMoving)
        start(moveToKeyring(true), "moving secrets to a new keyring");
    co_return stored;
}

Task<bool> LinuxSecretStore::remove(QString account)
{
    if (m_file.allowsKeyring()) {
        const Keyring::Status status = co_await onWorker([account] { return Keyring::remove(account); });
        if (status != Keyring::Status::noService)
            co_return status == Keyring::Status::done;
    }
    co_return m_file.remove(account);
}

void LinuxSecretStore::unlock()
{
    if (!std::exchange(m_isAsking, true))
        start(askToUnlock(), "unlocking the keyring");
}

Task<> LinuxSecretStore::askToUnlock()
{
    if (m_file.allowsKeyring())
        co_await onWorker(Keyring::unlock);
    m_isAsking = false;
    tryAgain(); // not every keyring announces that it was unlocked
}

void LinuxSecretStore::tryAgain()
{
    if (m_missed)
        start(announceWhenAvailable(*m_missed), "Looking for secrets again");
    if (!m_isMoving && !m_file.secrets().isEmpty())
        start(moveToKeyring(false), "moving secrets to the keyring");
}

Task<> LinuxSecretStore::moveToKeyring(bool mayMakeOne)
{
    const QPointer<LinuxSecretStore> self(this);
    m_isMoving = true;
    const QJsonObject secrets = m_file.secrets();
    const bool isCopied = co_await onWorker([=] { return copyToKeyring(secrets, mayMakeOne); });
    if (!self)
        co_return;
    m_isMoving = false;
    if (isCopied && !m_file.giveToKeyring(secrets))
        logLine(u"Secrets stay in their file until the next start"_s);
}

Task<> LinuxSecretStore::announceWhenAvailable(QString account)
{
    const Secret secret = co_await lookUp(account);
    if (secret.status == Secret::Status::unavailable || !m_missed)
        co_return;
    m_missed.reset();
    Q_EMIT becameAvailable();
}
