#include "mcp/MCPServerConfigStore.h"

#include "base/AppPaths.h"
#include "base/Log.h"
#include "config/EnterpriseConfigManager.h"

using namespace Qt::StringLiterals;

namespace {
const SealedStoreFormat<MCPServerConfig> format{
    .table = {.file = u"mcp_servers.db"_s,
              .table = u"mcp_server_configs"_s,
              .dates = {u"created_at"_s, u"updated_at"_s},
              .keychainKeyName = u"MCPServerConfigEncryptionKey"_s,
              .encryptFailureLabel = u"[Quorin-MCP] Config encryption failed"_s,
              .decryptFailureLabel = u"[Quorin-MCP] Config decryption failed"_s,
              .databaseName = u"MCP server config"_s,
              .recordName = u"MCP server config"_s,
              .logPrefix = u"[Quorin-MCP]"_s},
    .toRow = [](const MCPServerConfig& config) -> SealedRow {
        return {config.id, {config.createdAt, config.updatedAt}, config.toJson()};
    },
    .fromRow = [](const SealedRow& row) { return MCPServerConfig::fromJson(row.content); },
};

/// Administrators needn't write the fields that have a default.
std::optional<MCPServerConfig> imposedServer(QJsonObject json)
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

MCPServerConfigStore::MCPServerConfigStore(const QString& folder, KeychainManager& keychain, const QJsonArray& imposed)
    : SealedStore(format, folder, keychain), m_imposed(imposed)
{
    connect(this, &SealedTable::changed, this, &MCPServerConfigStore::imposeOnce);
    imposeOnce();
}

QList<MCPServerConfig> MCPServerConfigStore::enabledConfigs() const
{
    QList<MCPServerConfig> configs = records();
    configs.removeIf([](const MCPServerConfig& config) { return !config.isEnabled; });
    return configs;
}

void MCPServerConfigStore::setEnabled(const QUuid& id, bool isEnabled)
{
    update(id, [isEnabled](MCPServerConfig& config) {
        config.isEnabled = isEnabled;
        config.updatedAt = QDateTime::currentDateTimeUtc();
    });
}

bool MCPServerConfigStore::remove(const QUuid& id)
{
    if (const std::optional<MCPServerConfig> config = find(id); config && config->isEnterpriseLocked) {
        logLine(u"[Quorin-MCP] Cannot delete enterprise-locked MCP server config"_s);
        return false;
    }
    return SealedStore::remove(id);
}

void MCPServerConfigStore::imposeOnce()
{
    if (!isLoaded() || !m_imposed)
        return;
    const QJsonArray imposed = *std::exchange(m_imposed, std::nullopt);
    {
        // Listeners get only the result, or they would start a server that the next step changes or withdraws.
        const QSignalBlocker silent(this);
        QList<QUuid> ids;
        for (qsizetype index = 0; index < imposed.size(); ++index) {
            std::optional<MCPServerConfig> config = imposedServer(imposed[index].toObject());
            if (!config) {
                logLine(u"[Quorin-MCP] Server %1 of the organisation can't be read"_s.arg(index + 1));
                continue;
            }
            config->createdAt = find(config->id).value_or(*config).createdAt;
            save(*config);
            ids.append(config->id);
        }
        for (MCPServerConfig config : records()) {
            if (config.isEnterpriseLocked && !ids.contains(config.id)) {
                config.isEnterpriseLocked = config.isEnabled = false;
                save(config);
            }
        }
    }
    Q_EMIT stateChanged();
    Q_EMIT changed();
}
