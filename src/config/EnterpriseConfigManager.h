#pragma once

#include "config/AIProvider.h"
#include "config/EnterpriseConfig.h"
#include "config/SettingsFile.h"

/// The organisation's rules. The file that administrators install counts before the user's own.
class EnterpriseConfigManager
{
public:
    static EnterpriseConfigManager& shared();

    EnterpriseConfigManager(const QString& managedFile, const QString& localFile, const SettingsFile& settings);

    /// None while no organisation rules.
    const std::optional<EnterpriseConfig>& enterpriseState() const { return m_state; }

    bool isProviderAllowed(AIProvider provider) const;
    /// Whether texts may go to clouds that aren't in the list of providers.
    bool isEveryCloudAllowed() const;
    bool isMCPServerAllowed(const QString& name) const;
    /// Whether the organisation supplies the key of the provider, so that the user can't change it.
    bool isAPIKeyEnterprise(AIProvider provider) const;

private:
    std::optional<EnterpriseConfig> m_state;
    const SettingsFile& m_settings;
};
