/*
 * Keeps secrets in memory in front of the secret store. Reads fill the cache, while saving and
 * removing go to the store first and then update it. A change counter tells a read that was
 * suspended whether its result may be outdated. If the keyring is deleted, the cache serves as the
 * source for writing the secrets again.
 */
#include "config/KeychainManager.h"

KeychainManager& KeychainManager::shared()
{
    static auto* const instance = new KeychainManager(SecretStore::shared());
    return *instance;
}

KeychainManager::KeychainManager(SecretStore& store) : m_store(store)
{
    connect(&store, &SecretStore::becameAvailable, this, &KeychainManager::becameAvailable);
    connect(&store, &SecretStore::keyringDeleted, this, [this] { start(saveAgain(), "storing secrets again"); });
}

Task<Secret> KeychainManager::retrieve(QString key)
{
    // Just values that were found are cached, so a missing or unavailable secret is looked up
    // again each time.
    if (const auto cached = m_cache.constFind(key); cached != m_cache.cend())
        co_return Secret{Secret::Status::found, *cached};
    const int changes = m_changeCount;
    const Secret secret = co_await m_store.read(key);
    // If a secret has changed in the meantime, this may be the old value, so don't cache it.
    if (secret.status == Secret::Status::found && changes == m_changeCount)
        m_cache.insert(key, secret.value);
    co_return secret;
}

Task<bool> KeychainManager::save(QString key, QString value)
{
    // A failed write leaves the cache alone, so it still has the previous value.
    if (!co_await m_store.write(key, value))
        co_return false;
    ++m_changeCount;
    m_cache.insert(key, value);
    co_return true;
}

Task<bool> KeychainManager::remove(QString key)
{
    const bool removed = co_await m_store.remove(key);
    // Done even if removing failed. The next retrieve() then asks the store instead of trusting
    // the cache.
    ++m_changeCount;
    m_cache.remove(key);
    co_return removed;
}

Task<> KeychainManager::saveAgain()
{
    // keys() returns a copy, so the cache may change while this loop is suspended.
    for (const QString& key : m_cache.keys()) {
        const Secret stored = co_await m_store.read(key);
        // A value that is already there again must not be overwritten, and one that was removed
        // during the read must not come back.
        if (stored.status == Secret::Status::notFound && m_cache.contains(key))
            co_await m_store.write(key, m_cache[key]);
    }
}
