#pragma once

#include "config/AIProvider.h"
#include "config/EnterpriseConfig.h"
#include "config/SettingsFile.h"

/// The organization's rules. The file that administrators install takes precedence over the user's own.
class EnterpriseConfigManager
{
public:
    static EnterpriseConfigManager& shared();

    EnterpriseConfigManager(const QString& managedFile, const QString& localFile, const SettingsFile& settings);

    /// Empty if there are no rules.
    const std::optional<EnterpriseConfig>& enterpriseState() const { return m_state; }

    bool isProviderAllowed(AIProvider provider) const;
    /// Whether text may be sent to cloud services that aren't on the list of providers.
    bool areAllCloudsAllowed() const;
    bool isMCPServerAllowed(const QString& name) const;
    /// Whether the organization provides this API key. If so, the user can't change it.
    bool isAPIKeyEnterprise(AIProvider provider) const;

private:
    std::optional<EnterpriseConfig> m_state;
    const SettingsFile& m_settings;
};
