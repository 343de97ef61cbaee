#pragma once

#include "memory/UserMemoryFact.h"
#include "storage/SealedStore.h"

/// All facts, active or not, newest first. Changing a fact that doesn't exist has no effect.
class UserMemoryStore : public SealedStore<UserMemoryFact>
{
public:
    static UserMemoryStore& shared();
    /// Whether the shared store has ever been created. Doesn't open the store or the keyring.
    static bool exists();

    UserMemoryStore(const QString& folder, KeychainManager& keychain);

    /// Finds facts whose content or category name contains the query. Ignores case.
    QList<UserMemoryFact> search(const QString& query) const;

    void setActive(QUuid id, bool isActive);

    // These changes are saved one second after the last one.
    void incrementObservation(QUuid id);
    void reword(QUuid id, const QString& content);
    void markUsed(QUuid id);
    /// Limits the confidence to the range from 0 to 1.
    void updateConfidence(QUuid id, double confidence);

private:
    void updateSoon(QUuid id, const std::function<void(UserMemoryFact&)>& change);
};
