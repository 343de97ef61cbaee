/*
 * Turns an organization's property list into an EnterpriseConfig and answers what it permits. The
 * constructor reads the files once, so later edits don't affect an existing object. Each key is
 * matched to a reader in a table, which fills one field, and problems are logged without
 * discarding the other rules. The queries then combine those fields; without any rules, they allow
 * everything.
 */
#include "config/EnterpriseConfigManager.h"

#include "base/AppPaths.h"
#include "base/Files.h"
#include "base/Log.h"
#include "config/PropertyList.h"
#include "config/Settings.h"

using namespace Qt::StringLiterals;

namespace {
// These functions copy a value into its rule. They return false if the value has the wrong type.

bool read(const QJsonValue& value, bool& rule)
{
    rule = value.toBool();
    return value.isBool();
}

bool read(const QJsonValue& value, QString& rule)
{
    rule = value.toString();
    return value.isString();
}

bool read(const QJsonValue& value, QJsonArray& rule)
{
    rule = value.toArray();
    return value.isArray();
}

bool read(const QJsonValue& value, QStringList& rule)
{
    rule = value.toVariant().toStringList(); // a single string counts as a list with one entry
    return value.isArray() || value.isString();
}

bool read(const QJsonValue& value, std::optional<QStringList>& rule)
{
    // The list exists from here on, even if the value has the wrong type. It's empty then, which
    // forbids all providers that aren't local, whereas a missing list would allow them.
    return read(value, rule.emplace());
}

bool read(const QJsonValue& value, QMap<QString, QString>& rule)
{
    const QJsonObject entries = value.toObject();
    for (auto entry = entries.begin(); entry != entries.end(); ++entry)
        rule.insert(entry.key(), entry.value().toString());
    return value.isObject();
}

// Gives the readers of all fields the same signature, so that they fit in one table. The field's
// type selects the read() overload.
template <auto rule> bool readRule(const QJsonValue& value, EnterpriseConfig& config)
{
    return read(value, config.*rule);
}

// A new field in EnterpriseConfig needs a row here. Without one, its key is logged as unknown and
// the field keeps its default.
constexpr std::pair<QStringView, bool (*)(const QJsonValue&, EnterpriseConfig&)> readers[] = {
    {u"allowedProviders", readRule<&EnterpriseConfig::allowedProviders>},
    {u"enforcedProvider", readRule<&EnterpriseConfig::enforcedProvider>},
    {u"allowedMCPServers", readRule<&EnterpriseConfig::allowedMCPServers>},
    {u"blockedMCPServers", readRule<&EnterpriseConfig::blockedMCPServers>},
    {u"mcpServers", readRule<&EnterpriseConfig::mcpServers>},
    {u"actionPolicies", readRule<&EnterpriseConfig::actionPolicies>},
    {u"screenContextBlockedApps", readRule<&EnterpriseConfig::screenContextBlockedApps>},
    {u"enforceSecretScanning", readRule<&EnterpriseConfig::enforceSecretScanning>},
    {u"secretPatterns", readRule<&EnterpriseConfig::secretPatterns>},
    {u"cloudAuditLog", readRule<&EnterpriseConfig::cloudAuditLog>},
};

void reportUnknownProviders(const EnterpriseConfig& config, const QString& path)
{
    // The enforced provider is checked together with the list. It's empty if there's no such rule,
    // so empty names aren't reported.
    for (const QString& name : config.allowedProviders.value_or(QStringList()) + QStringList{config.enforcedProvider}) {
        const bool isKnown = std::ranges::any_of(aiProviders, [&](const AIProviderInfo& provider) {
            return provider.name.compare(name, Qt::CaseInsensitive) == 0;
        });
        if (!isKnown && !name.isEmpty())
            logLine(u"%1: there's no provider \"%2\""_s.arg(path, name));
    }
}

/// Logs what has no effect. Otherwise, a misspelled rule would allow everything, and nobody would notice.
EnterpriseConfig configFrom(const QJsonObject& values, const QString& path)
{
    EnterpriseConfig config;
    // A bad entry is logged and the loop goes on, so one mistake doesn't cancel the remaining
    // rules.
    for (auto value = values.begin(); value != values.end(); ++value) {
        const auto reader =
            std::ranges::find(readers, value.key(), [](const auto& each) { return each.first.toString(); });
        if (reader == std::end(readers))
            logLine(u"%1: there's no key \"%2\", so it has no effect"_s.arg(path, value.key()));
        else if (!reader->second(*value, config))
            logLine(u"%1: the value of \"%2\" has the wrong type"_s.arg(path, value.key()));
    }
    reportUnknownProviders(config, path);
    return config;
}

/// Returns the rules from the first file that can be read. If there are files but none can be read, nobody knows what
/// they forbid, so only models on this computer are allowed, and no MCP servers.
std::optional<EnterpriseConfig> firstReadable(const QStringList& paths)
{
    // Stays empty if no file exists, which means that there are no rules at all.
    std::optional<EnterpriseConfig> strictest;
    for (const QString& path : paths) {
        try {
            // The first readable file wins as a whole. Rules from later files aren't merged into
            // it.
            if (const auto values = parsePropertyList(readFile(path)))
                return configFrom(*values, path);
            logLine(u"%1 is damaged, so the organization's rules can't be read"_s.arg(path));
        } catch (const FileError& error) {
            // A missing file says nothing about the rules, so it must not lead to the strict ones.
            if (error.kind == FileError::Kind::notFound)
                continue;
            logLine(u"Failed to read the organization's rules: "_s + error.message());
        }
        // Reached for damaged files and for read errors. The loop continues, so if the first file
        // is damaged and the second is missing, these rules are what remains. The empty list of
        // providers blocks all that aren't local.
        strictest =
            EnterpriseConfig{.isUnreadable = true, .allowedProviders = QStringList(), .enforceSecretScanning = true};
    }
    return strictest;
}
} // namespace

EnterpriseConfigManager& EnterpriseConfigManager::shared()
{
    const QString name = u"/enterprise-config.plist"_s;
    // The managed file comes first in the list because the order decides which one takes
    // precedence.
    static auto* const instance = new EnterpriseConfigManager(
        u"/etc/quorin"_s + name, AppPaths::supportDirectory() + name, Settings::shared().file());
    return *instance;
}

EnterpriseConfigManager::EnterpriseConfigManager(const QString& managedFile, const QString& localFile,
                                                 const SettingsFile& settings)
    : m_state(firstReadable({managedFile, localFile})), m_settings(settings)
{
}

// Local providers pass before any rule is looked at. An enforced provider outranks the list: with
// "openai" enforced and "gemini" on the list, OpenAI and Ollama are allowed, but Gemini isn't. The
// remote Quorin computer isn't marked as local, so these rules apply to it, too.
bool EnterpriseConfigManager::isProviderAllowed(AIProvider provider) const
{
    if (!m_state || info(provider).isLocal)
        return true;
    const QString name = info(provider).name.toString();
    if (!m_state->enforcedProvider.isEmpty())
        return m_state->enforcedProvider.compare(name, Qt::CaseInsensitive) == 0;
    return !m_state->allowedProviders || m_state->allowedProviders->contains(name, Qt::CaseInsensitive);
}

// Even a list that names every provider counts as a restriction, because it can't name other
// services.
bool EnterpriseConfigManager::areAllCloudsAllowed() const
{
    return !m_state || (m_state->enforcedProvider.isEmpty() && !m_state->allowedProviders);
}

bool EnterpriseConfigManager::isMCPServerAllowed(const QString& name) const
{
    if (!m_state)
        return true;
    if (m_state->isUnreadable) // the server may be blocked
        return false;
    // An empty list means no restriction here, unlike an empty list of allowed providers. A server
    // that is on both lists is blocked.
    const QStringList& allowed = m_state->allowedMCPServers;
    return !m_state->blockedMCPServers.contains(name, Qt::CaseInsensitive) &&
           (allowed.isEmpty() || allowed.contains(name, Qt::CaseInsensitive));
}

bool EnterpriseConfigManager::isAPIKeyEnterprise(AIProvider provider) const
{
    // This comparison is case-sensitive and the stored names are expected in lowercase, so
    // "openAI" is looked up as "openai".
    return m_settings.value<QStringList>(u"Quorin_EnterpriseAPIKeys"_s)
        .contains(info(provider).name.toString().toLower());
}
