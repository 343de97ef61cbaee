/*
 * Sends reads, writes and removals to the keyring or to a local file, starting from what
 * `m_file.keyring()` returns. The blocking keyring calls run through `onWorker` while the
 * coroutines wait. The store may be destroyed during such a wait, so the coroutines check a
 * `QPointer` before they use members again, or work on copies. If a secret is unavailable,
 * `m_lastFailure` keeps its account, and `tryAgain` looks it up again when a service or keyring
 * appears. The same call moves secrets from the file to the keyring.
 */
#include "platform/linux/secrets/LinuxSecretStore.h"

#include "base/AppPaths.h"
#include "base/Log.h"
#include "platform/linux/secrets/SecretServices.h"

#include <algorithm>
#include <QDBusConnection>
#include <QDBusServiceWatcher>
#include <QPointer>

using namespace Qt::StringLiterals;

namespace {
/// Returns the service that has the secrets now. Returns nothing if it doesn't accept all of them, if the next session
/// may not have this service, or if it already has different secrets from another installation of Quorin, whose data
/// may depend on them. With `mayCreateKeyring`, the user is asked for a new keyring if there isn't one.
QString copyToKeyring(const QJsonObject& secrets, bool mayCreateKeyring)
{
    const QString service = SecretServices::preferred();
    if (!SecretServices::isPermanent(service))
        return {};
    // All accounts are checked before the first write, so a conflict leaves the keyring as it was.
    // If the file has {a: 1, b: 2} and the keyring only a = 1, just b is missing. If the keyring
    // has a = 9, nothing is copied.
    QStringList missing;
    for (const QString& account : secrets.keys()) {
        const Keyring::Answer there = Keyring::read({}, account);
        if (there.status == Keyring::Status::notFound ||
            (mayCreateKeyring && there.status == Keyring::Status::noKeyring))
            missing << account;
        else if (there.status != Keyring::Status::done || there.value != secrets[account].toString())
            return {};
    }
    // A write counts only if the preferred service took it and the value can be read back. The
    // first failure ends the copying, but earlier writes stay. The next attempt skips those that
    // match.
    const bool isCopied = std::ranges::all_of(missing, [&](const QString& account) {
        const QString value = secrets[account].toString();
        return Keyring::write({}, account, value).service == service && Keyring::read({}, account).value == value;
    });
    return isCopied ? service : QString();
}
} // namespace

std::unique_ptr<SecretStore> SecretStore::forThisDesktop()
{
    return std::make_unique<LinuxSecretStore>(AppPaths::supportDirectory() + "/secrets.json"_L1);
}

LinuxSecretStore::LinuxSecretStore(const QString& filePath) : m_file(filePath)
{
    QDBusConnection bus = QDBusConnection::sessionBus();
    // Accept this signal from any service. PropertiesChanged isn't enough, because the keyring doesn't send it when
    // it's unlocked for the first time.
    bus.connect({}, u"/org/freedesktop/secrets"_s, u"org.freedesktop.Secret.Service"_s, u"CollectionChanged"_s, this,
                SLOT(tryAgain()));
    bus.connect({}, u"/org/freedesktop/secrets"_s, u"org.freedesktop.Secret.Service"_s, u"CollectionDeleted"_s, this,
                SIGNAL(keyringDeleted()));
    // A service that starts after this store triggers another attempt. The recorded service is
    // also watched under its own name, because another service may own the shared one.
    auto* watcher = new QDBusServiceWatcher(this);
    watcher->setConnection(bus);
    watcher->setWatchMode(QDBusServiceWatcher::WatchForRegistration);
    watcher->addWatchedService(u"org.freedesktop.secrets"_s);
    if (const QString service = m_file.keyring().value_or(QString()); !service.isEmpty())
        watcher->addWatchedService(service);
    connect(watcher, &QDBusServiceWatcher::serviceRegistered, this, &LinuxSecretStore::tryAgain);
    // Nothing has failed yet, so this first call only tries to move secrets that an earlier
    // session left in the file.
    tryAgain();
}

Task<Secret> LinuxSecretStore::read(QString account)
{
    const QPointer<LinuxSecretStore> self(this);
    const Secret secret = co_await lookUp(account);
    // Only the latest account is kept, because `announceWhenAvailable` needs just one to test
    // whether secrets can be read again.
    if (self && secret.status == Secret::Status::unavailable)
        m_lastFailure = account;
    co_return secret;
}

Task<QStringList> LinuxSecretStore::readAll(QString account)
{
    co_return co_await onWorker([account] { return Keyring::readAll(account); });
}

Task<Secret> LinuxSecretStore::lookUp(QString account)
{
    const QPointer<LinuxSecretStore> self(this);
    if (const auto home = m_file.keyring()) {
        const Keyring::Answer answer = co_await onWorker([=] { return Keyring::read(*home, account); });
        if (!self)
            co_return Secret{};
        // A successful read also records the service that answered, so that later calls go there.
        // If that can't be recorded, the value isn't returned.
        if (answer.status == Keyring::Status::done && m_file.chooseKeyring(answer.service))
            co_return Secret{Secret::Status::found, answer.value};
        if (answer.status == Keyring::Status::notFound || answer.status == Keyring::Status::noKeyring)
            co_return Secret{Secret::Status::notFound, {}};
        // The flag is set before the coroutine starts, so several failed reads in a row lead to a
        // single question.
        if (answer.status == Keyring::Status::unavailable && !std::exchange(m_hasAsked, true))
            start(unlockAutomatically(), "unlocking the keyring");
        if (answer.status != Keyring::Status::noService)
            co_return Secret{};
    }
    const Secret secret = m_file.read(account); // the file knows whether there was ever a keyring
    if (secret.status != Secret::Status::notFound)
        co_return secret;
    // If a keyring was uninstalled for a while, it still has its earlier secrets.
    const Keyring::Answer answer = co_await onWorker([=] { return Keyring::read({}, account); });
    co_return answer.status == Keyring::Status::done ? Secret{Secret::Status::found, answer.value} : secret;
}

Task<bool> LinuxSecretStore::write(QString account, QString value)
{
    const QPointer<LinuxSecretStore> self(this);
    const SecretFile file = m_file; // a copy, because this store may be gone after a `co_await`
    if (const auto home = file.keyring()) {
        ++m_writeCount;
        const Keyring::Answer answer = co_await onWorker([=] { return Keyring::write(*home, account, value); });
        if (self)
            --m_writeCount;
        const bool isStored = answer.status == Keyring::Status::done && file.chooseKeyring(answer.service);
        // Both `noKeyring` and `noService` lead on to the file, but only `noKeyring` lets it take
        // over from a recorded keyring. After `noService`, `file.write` refuses as long as a
        // keyring is recorded, so the secrets aren't split between two places.
        if (answer.status == Keyring::Status::noKeyring) {
            file.abandonKeyring();
        } else if (answer.status != Keyring::Status::noService) {
            if (self && !isStored)
                m_lastFailure = account;
            co_return isStored;
        }
    }
    const bool isStored = file.write(account, value);
    if (self && isStored)
        start(moveToKeyring(!file.isKeyringDeclined()), "moving secrets to a new keyring");
    co_return isStored;
}

Task<bool> LinuxSecretStore::remove(QString account)
{
    const SecretFile file = m_file;
    if (const auto home = file.keyring()) {
        const Keyring::Status status = co_await onWorker([=] { return Keyring::remove(*home, account); });
        if (status != Keyring::Status::noService)
            co_return status == Keyring::Status::done;
    }
    if (file.read(account).status == Secret::Status::unavailable)
        co_return false;
    const bool wasInFile = file.remove(account);
    // A keyring may still have an older value, which `lookUp` would find once the file no longer
    // has the account. So both are cleared, and success in one of them is enough.
    const Keyring::Status status = co_await onWorker([=] { return Keyring::remove({}, account); });
    co_return wasInFile || status == Keyring::Status::done;
}

Task<> LinuxSecretStore::unlock()
{
    co_await ask(Keyring::unlockAll);
}

Task<> LinuxSecretStore::ask(bool (*unlock)(const QString&))
{
    // The damage check comes first, because returning after `m_isAsking` is set would block all
    // later questions.
    if (m_file.read({}).isDamaged || std::exchange(m_isAsking, true))
        co_return;
    const QPointer<LinuxSecretStore> self(this);
    const QString home = m_file.keyring().value_or(QString());
    const bool hasOpened = co_await onWorker([=] { return unlock(home); });
    if (!self)
        co_return;
    m_isAsking = false;
    if (!hasOpened)
        co_return;
    m_lastFailure.reset(); // not every keyring announces that it was unlocked
    Q_EMIT becameAvailable();
}

Task<> LinuxSecretStore::unlockAutomatically()
{
    const QPointer<LinuxSecretStore> self(this);
    const bool isOpen = co_await happened(this, &SecretStore::becameAvailable, loginDelay);
    if (!self)
        co_return;
    // If the keyring was opened within the delay, no question was shown, so the next locked
    // keyring may start this again. Otherwise the flag stays set.
    m_hasAsked = !isOpen;
    if (isOpen)
        co_return;
    co_await ask(Keyring::unlock);
}

void LinuxSecretStore::tryAgain()
{
    if (m_lastFailure)
        start(announceWhenAvailable(*m_lastFailure), "Looking for secrets again");
    // Signals from the bus can arrive at any time, so they must not lead to a question about a new
    // keyring.
    start(moveToKeyring(false), "moving secrets to the keyring");
}

Task<> LinuxSecretStore::moveToKeyring(bool mayCreateKeyring)
{
    const QPointer<LinuxSecretStore> self(this);
    const QJsonObject secrets = m_file.secrets();
    // The order matters: if the flag were set for an empty file too, this return would leave it
    // set and block every later move.
    if (secrets.isEmpty() || std::exchange(m_isMovingSecrets, true))
        co_return;
    ++m_writeCount;
    const QString service = co_await onWorker([=] { return copyToKeyring(secrets, mayCreateKeyring); });
    if (self)
        --m_writeCount;
    if (service.startsWith("org.kde."_L1))
        co_await sleepFor(10s); // KDE's keyring saves them to disk five seconds later
    if (!self)
        co_return;
    m_isMovingSecrets = false;
    // The file keeps its secrets until `chooseKeyring` replaces them with the service's name. It
    // compares them with the copy from the start: if b was added to {a: 1} meanwhile, it refuses,
    // and the file stays in charge.
    if (service.isEmpty() && mayCreateKeyring && Keyring::hasRefused())
        m_file.declineKeyring();
    else if (!service.isEmpty() && !m_file.chooseKeyring(service, secrets))
        logLine(u"Secrets stay in their file until the next start"_s);
}

Task<> LinuxSecretStore::announceWhenAvailable(QString account)
{
    const QPointer<LinuxSecretStore> self(this);
    // This uses `lookUp` because `read` would set `m_lastFailure` again. After the wait, `ask` may
    // already have cleared it and sent the signal, which shouldn't be sent twice.
    const Secret secret = co_await lookUp(account);
    if (!self || secret.status == Secret::Status::unavailable || !m_lastFailure)
        co_return;
    m_lastFailure.reset();
    Q_EMIT becameAvailable();
}
