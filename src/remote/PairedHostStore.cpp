#include "remote/PairedHostStore.h"

#include "base/Log.h"

using namespace Qt::StringLiterals;

namespace {

const QString hostKey = u"com.quorin.remote.config"_s;
const QString privKeyKey = u"com.quorin.remote.privkey"_s;

} // namespace

PairedHostStore& PairedHostStore::shared()
{
    static auto* const instance = new PairedHostStore(KeychainManager::shared());
    return *instance;
}

PairedHostStore::PairedHostStore(KeychainManager& keychain) : m_keychain(keychain)
{
    connect(&keychain, &KeychainManager::becameAvailable, this, [this] {
        if (m_state == State::locked)
            start(ensureLoaded(), "reading the pairing");
    });
}

Task<> PairedHostStore::ensureLoaded()
{
    if (m_state == State::read)
        co_return;
    const auto turn = co_await m_turns.turn();
    if (m_state == State::read)
        co_return;
    const Secret stored = co_await m_keychain.retrieve(hostKey);
    if (stored.status != Secret::Status::unavailable)
        setPairing(State::read, PairedHost::fromJson(stored.value.toUtf8()));
    else if (m_state != State::locked)
        setPairing(State::locked, {});
}

Task<Secret> PairedHostStore::privateKeyBase64()
{
    const auto turn = co_await m_turns.turn(); // don't read while a new pairing is only half saved
    co_return co_await m_keychain.retrieve(privKeyKey);
}

Task<bool> PairedHostStore::setPaired(PairedHost host, QString privateKeyBase64)
{
    const auto turn = co_await m_turns.turn();
    const Secret previousSecret = co_await m_keychain.retrieve(hostKey);
    if (previousSecret.status == Secret::Status::unavailable ||
        !co_await m_keychain.save(hostKey, QString::fromUtf8(host.toJson())))
        co_return false;
    if (co_await m_keychain.save(privKeyKey, privateKeyBase64)) {
        setPairing(State::read, host);
        co_return true;
    }
    Task<bool> undoing = previousSecret.status == Secret::Status::found ? m_keychain.save(hostKey, previousSecret.value)
                                                                        : m_keychain.remove(hostKey);
    if (!co_await std::move(undoing))
        logLine(u"Couldn't restore the earlier pairing"_s);
    co_return false;
}

Task<bool> PairedHostStore::updateModel(QString model)
{
    co_await ensureLoaded();
    const auto turn = co_await m_turns.turn();
    if (!m_host)
        co_return false;
    PairedHost host = *m_host;
    host.model = model;
    const bool isSaved = co_await m_keychain.save(hostKey, QString::fromUtf8(host.toJson()));
    setPairing(State::read, host);
    co_return isSaved;
}

Task<> PairedHostStore::updateCertificate(QUuid deviceId, CertificateHashes hashes)
{
    const auto turn = co_await m_turns.turn();
    if (!m_host || m_host->deviceId != deviceId)
        co_return;
    PairedHost host = *m_host;
    host.certFingerprintSHA256 = QString::fromLatin1(hashes.certificate);
    host.certKeySHA256 = QString::fromLatin1(hashes.key);
    if (host != *m_host && co_await m_keychain.save(hostKey, QString::fromUtf8(host.toJson())))
        setPairing(State::read, host);
}

Task<bool> PairedHostStore::revoke()
{
    const auto turn = co_await m_turns.turn();
    if (!co_await m_keychain.remove(hostKey) &&
        (co_await m_keychain.retrieve(hostKey)).status != Secret::Status::notFound)
        co_return false;
    co_await m_keychain.remove(privKeyKey);
    setPairing(State::read, {});
    co_return true;
}

void PairedHostStore::setPairing(State state, std::optional<PairedHost> host)
{
    m_state = state;
    m_host = std::move(host);
    Q_EMIT remoteHostDidChange();
}
