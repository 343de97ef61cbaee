#pragma once

#include "mcp/MCPServerConfig.h"
#include "storage/SwitchableStore.h"

#include <QJsonArray>

/// All configured servers, newest first. They're encrypted, because arguments and headers contain keys.
class MCPServerConfigStore : public SwitchableStore<MCPServerConfig, &MCPServerConfig::isEnabled>
{
public:
    /// Includes the organization's servers.
    static MCPServerConfigStore& shared();

    /// As soon as the stored servers can be read, saves and locks the `managedServers` ones. Servers that the
    /// organization has withdrawn are turned off and unlocked.
    MCPServerConfigStore(const QString& folder, KeychainManager& keychain, const QJsonArray& managedServers = {});

    QList<MCPServerConfig> cachedConfigs() const { return records(); }
    QList<MCPServerConfig> enabledConfigs() const { return switchedOn(); }

    void setEnabled(const QUuid& id, bool isEnabled) { setSwitch(id, isEnabled); }
    /// Returns false if the server wasn't removed, because the organization has locked it or deleting it failed.
    bool remove(const QUuid& id);

private:
    void applyManagedOnce();

    std::optional<QJsonArray> m_managedServers; ///< reset once they're saved
};
