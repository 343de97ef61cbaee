#include "mcp/MCPServerConfigStore.h"

#include "base/AppPaths.h"
#include "base/Log.h"
#include "config/EnterpriseConfigManager.h"

using namespace Qt::StringLiterals;

namespace {
const SealedTableFormat format{.file = u"mcp_servers.db"_s,
                               .table = u"mcp_server_configs"_s,
                               .dates = {u"created_at"_s, u"updated_at"_s},
                               .keychainKeyName = u"MCPServerConfigEncryptionKey"_s,
                               .encryptFailureLabel = u"[Quorin-MCP] Config encryption failed"_s,
                               .decryptFailureLabel = u"[Quorin-MCP] Config decryption failed"_s,
                               .databaseName = u"MCP server config"_s,
                               .recordName = u"MCP server config"_s,
                               .logPrefix = u"[Quorin-MCP]"_s};

/// Fills in default values, so that administrators can leave them out.
MCPServerConfig managedServer(QJsonObject json)
{
    const QJsonObject defaults = MCPServerConfig().toJson();
    for (const QString& key : {u"isEnabled"_s, u"timeoutSeconds"_s, u"createdAt"_s}) {
        if (!json.contains(key))
            json.insert(key, defaults[key]);
    }
    json.insert(u"updatedAt", defaults[u"updatedAt"]);
    json.insert(u"isEnterpriseLocked", true);
    return MCPServerConfig::fromJson(json);
}
} // namespace

MCPServerConfigStore& MCPServerConfigStore::shared()
{
    static auto* const instance = [] {
        const auto& rules = EnterpriseConfigManager::shared().enterpriseState();
        return new MCPServerConfigStore(AppPaths::supportDirectory(), KeychainManager::shared(),
                                        rules ? rules->mcpServers : QJsonArray());
    }();
    return *instance;
}

MCPServerConfigStore::MCPServerConfigStore(const QString& folder, KeychainManager& keychain,
                                           const QJsonArray& managedServers)
    : SwitchableStore(format, folder, keychain), m_managedServers(managedServers)
{
    connect(this, &SealedTable::changed, this, &MCPServerConfigStore::applyManagedOnce);
    applyManagedOnce();
}

bool MCPServerConfigStore::remove(const QUuid& id)
{
    if (const std::optional<MCPServerConfig> config = find(id); config && config->isEnterpriseLocked) {
        logLine(u"[Quorin-MCP] Cannot delete enterprise-locked MCP server config"_s);
        return false;
    }
    return SealedStore::remove(id);
}

void MCPServerConfigStore::applyManagedOnce()
{
    if (!isLoaded() || !m_managedServers)
        return;
    {
        // Signals have to wait for the final result. Otherwise, a listener could start a server that the next step
        // changes or withdraws.
        const QSignalBlocker silent(this);
        applyManaged(*std::exchange(m_managedServers, std::nullopt), managedServer,
                     u"Can't read the organization's server %1"_s);
    }
    Q_EMIT stateChanged();
    Q_EMIT changed();
}
