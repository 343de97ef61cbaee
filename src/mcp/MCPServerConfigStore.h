#pragma once

#include "mcp/MCPServerConfig.h"
#include "storage/SwitchableStore.h"

#include <QJsonArray>

/// The servers that are set up, the newest first. They are sealed, since arguments and headers hold keys.
class MCPServerConfigStore : public SwitchableStore<MCPServerConfig, &MCPServerConfig::isEnabled>
{
public:
    /// Has the organisation's servers.
    static MCPServerConfigStore& shared();

    /// As soon as the rows can be read, the imposed servers are saved as locked ones, and those that the organisation
    /// has withdrawn are switched off and unlocked.
    MCPServerConfigStore(const QString& folder, KeychainManager& keychain, const QJsonArray& imposed = {});

    QList<MCPServerConfig> cachedConfigs() const { return records(); }
    QList<MCPServerConfig> enabledConfigs() const { return switchedOn(); }

    void setEnabled(const QUuid& id, bool isEnabled) { setSwitch(id, isEnabled); }
    /// False when the server stays: the organisation locks it, or the row can't be deleted.
    bool remove(const QUuid& id);

private:
    void imposeOnce();

    std::optional<QJsonArray> m_imposed; ///< until they are saved
};
