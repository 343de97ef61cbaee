#include "config/EnterpriseConfigManager.h"

#include "base/AppPaths.h"
#include "base/Files.h"
#include "base/Log.h"
#include "config/PropertyList.h"
#include "config/Settings.h"

using namespace Qt::StringLiterals;

namespace {
using enum QJsonValue::Type;

constexpr std::pair<QStringView, QJsonValue::Type> keys[] = {
    {u"allowedProviders", Array},
    {u"enforcedProvider", String},
    {u"allowedMCPServers", Array},
    {u"blockedMCPServers", Array},
    {u"mcpServers", Array},
    {u"actionPolicies", Array},
    {u"screenContextBlockedApps", Array},
    {u"enforceSecretScanning", Bool},
    {u"secretPatterns", Object},
    {u"cloudAuditLog", Bool},
};

/// Logs what has no effect. Otherwise, a misspelled rule would allow everything, and nobody would notice.
void reportMistakes(const QJsonObject& values, const QString& path)
{
    for (auto value = values.begin(); value != values.end(); ++value) {
        const auto key = std::ranges::find(keys, value.key(), [](const auto& each) { return each.first.toString(); });
        if (key == std::end(keys))
            logLine(u"%1: there's no key \"%2\", so it has no effect"_s.arg(path, value.key()));
        else if (value->type() != key->second && !(key->second == Array && value->isString()))
            logLine(u"%1: the value of \"%2\" has the wrong type"_s.arg(path, value.key()));
    }
    for (const QString& name : values[u"allowedProviders"].toVariant().toStringList() +
                                   values[u"enforcedProvider"].toVariant().toStringList()) {
        const bool isKnown = std::ranges::any_of(aiProviders, [&](const AIProviderInfo& provider) {
            return provider.name.compare(name, Qt::CaseInsensitive) == 0;
        });
        if (!isKnown && !name.isEmpty())
            logLine(u"%1: there's no provider \"%2\""_s.arg(path, name));
    }
}

EnterpriseConfig configFrom(const QJsonObject& values)
{
    // A single string counts as a list with one entry.
    const auto texts = [&](const QString& key) { return values.value(key).toVariant().toStringList(); };
    EnterpriseConfig config;
    if (values.contains(u"allowedProviders"))
        config.allowedProviders = texts(u"allowedProviders"_s);
    config.enforcedProvider = values.value(u"enforcedProvider").toString();
    config.allowedMCPServers = texts(u"allowedMCPServers"_s);
    config.blockedMCPServers = texts(u"blockedMCPServers"_s);
    config.mcpServers = values.value(u"mcpServers").toArray();
    config.actionPolicies = values.value(u"actionPolicies").toArray();
    config.screenContextBlockedApps = texts(u"screenContextBlockedApps"_s);
    config.enforceSecretScanning = values.value(u"enforceSecretScanning").toBool();
    const QJsonObject patterns = values.value(u"secretPatterns").toObject();
    for (auto pattern = patterns.begin(); pattern != patterns.end(); ++pattern)
        config.secretPatterns.insert(pattern.key(), pattern.value().toString());
    config.cloudAuditLog = values.value(u"cloudAuditLog").toBool();
    return config;
}

/// Returns the rules from the first file that can be read. If there are files but none can be read, nobody knows what
/// they forbid, so only models on this computer are allowed.
std::optional<EnterpriseConfig> firstReadable(const QStringList& paths)
{
    std::optional<EnterpriseConfig> strictest;
    for (const QString& path : paths) {
        try {
            if (const auto values = parsePropertyList(readFile(path))) {
                reportMistakes(*values, path);
                return configFrom(*values);
            }
            logLine(u"%1 is damaged, so the organization's rules can't be read"_s.arg(path));
        } catch (const FileError& error) {
            if (error.kind == FileError::Kind::notFound)
                continue;
            logLine(u"Failed to read the organization's rules: "_s + error.message());
        }
        strictest =
            EnterpriseConfig{.isUnreadable = true, .allowedProviders = QStringList(), .enforceSecretScanning = true};
    }
    return strictest;
}
} // namespace

EnterpriseConfigManager& EnterpriseConfigManager::shared()
{
    const QString name = u"/enterprise-config.plist"_s;
    static auto* const instance = new EnterpriseConfigManager(
        u"/etc/quorin"_s + name, AppPaths::supportDirectory() + name, Settings::shared().file());
    return *instance;
}

EnterpriseConfigManager::EnterpriseConfigManager(const QString& managedFile, const QString& localFile,
                                                 const SettingsFile& settings)
    : m_state(firstReadable({managedFile, localFile})), m_settings(settings)
{
}

bool EnterpriseConfigManager::isProviderAllowed(AIProvider provider) const
{
    if (!m_state || info(provider).isLocal)
        return true;
    const QString name = info(provider).name.toString();
    if (!m_state->enforcedProvider.isEmpty())
        return m_state->enforcedProvider.compare(name, Qt::CaseInsensitive) == 0;
    return !m_state->allowedProviders || m_state->allowedProviders->contains(name, Qt::CaseInsensitive);
}

bool EnterpriseConfigManager::areAllCloudsAllowed() const
{
    return !m_state || (m_state->enforcedProvider.isEmpty() && !m_state->allowedProviders);
}

bool EnterpriseConfigManager::isMCPServerAllowed(const QString& name) const
{
    if (!m_state)
        return true;
    const QStringList& allowed = m_state->allowedMCPServers;
    return !m_state->blockedMCPServers.contains(name, Qt::CaseInsensitive) &&
           (allowed.isEmpty() || allowed.contains(name, Qt::CaseInsensitive));
}

bool EnterpriseConfigManager::isAPIKeyEnterprise(AIProvider provider) const
{
    return m_settings.value<QStringList>(u"Quorin_EnterpriseAPIKeys"_s)
        .contains(info(provider).name.toString().toLower());
}
