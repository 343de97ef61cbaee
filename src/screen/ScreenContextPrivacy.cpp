#include "screen/ScreenContextPrivacy.h"

#include "config/EnterpriseConfigManager.h"
#include "config/Settings.h"
#include "platform/ApplicationList.h"

#include <algorithm>

namespace {
constexpr QStringView defaultBlockedBundleIDs[] = {
    u"com.agilebits.onepassword7", u"com.agilebits.onepassword-osx",
    u"com.1password.1password",    u"com.bitwarden.desktop",
    u"com.lastpass.LastPass",      u"com.dashlane.dashlanephonefinal",
    u"com.apple.keychainaccess",   u"com.apple.Keychain-Circle-Notification",
};
} // namespace

bool ScreenContextPrivacy::isAppBlocked(const Application& application)
{
    const QString& identifier = application.bundleIdentifier;
    // The user's list also shows the organization's entries, but the user can remove them from it.
    const auto& rules = EnterpriseConfigManager::shared().enterpriseState();
    return application.kind == ApplicationKind::passwords ||
           std::ranges::find(defaultBlockedBundleIDs, identifier) != std::end(defaultBlockedBundleIDs) ||
           identifier.startsWith(u"com.apple.Safari.SafetyNet") ||
           (rules && ApplicationList::contains(rules->screenContextBlockedApps.join(u','), application)) ||
           ApplicationList::contains(Settings::shared().screenContextBlockedApps(), application);
}

void ScreenContextPrivacy::blockApp(const QString& entry)
{
    Setting<QString>& list = Settings::shared().screenContextBlockedApps;
    if (!entry.trimmed().isEmpty() && !ApplicationList::entries(list()).contains(entry.trimmed(), Qt::CaseInsensitive))
        list.set(list().isEmpty() ? entry : list() + u',' + entry);
}
