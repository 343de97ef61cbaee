#pragma once

#include "memory/UserMemoryFact.h"
#include "storage/SealedStore.h"

/// All facts, active or not, the newest first. A change to an id that isn't there does nothing.
class UserMemoryStore : public SealedStore<UserMemoryFact>
{
public:
    static UserMemoryStore& shared();
    /// Whether the shared store has ever been opened. To ask doesn't open it, or the keyring.
    static bool exists();

    UserMemoryStore(const QString& folder, KeychainManager& keychain);

    /// Those whose content or category's name holds the query, in any letter case.
    QList<UserMemoryFact> search(const QString& query) const;

    void setActive(QUuid id, bool isActive);

    // These are written a second after the last of them.
    void incrementObservation(QUuid id);
    void markUsed(QUuid id);
    /// Clamps it to the range from 0 to 1.
    void updateConfidence(QUuid id, double confidence);

private:
    void updateSoon(QUuid id, const std::function<void(UserMemoryFact&)>& change);
};
