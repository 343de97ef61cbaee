/*
 * Decides whether an application's window may be read, and adds entries to the user's list of
 * blocked applications. One match is enough to block: the kind of page, a built-in identifier, the
 * organization's list, or the user's list.
 */
#include "screen/ScreenContextPrivacy.h"

#include "config/EnterpriseConfigManager.h"
#include "config/Settings.h"
#include "platform/ApplicationList.h"
#include "platform/KnownPages.h"
#include "platform/Workspace.h"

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
    // Check the organization's list as well. Its entries also appear in the user's list, but the user can remove them
    // there.
    const auto& rules = EnterpriseConfigManager::shared().enterpriseState();
    // Built-in identifiers must match exactly, including their case. `rules` may be null, so it's
    // tested before its list is used. That list is joined with commas to give it the same form as
    // the user's setting.
    return kindOfPage(application, Workspace::shared().windowTitle(application)) == ApplicationKind::passwords ||
           std::ranges::find(defaultBlockedBundleIDs, identifier) != std::end(defaultBlockedBundleIDs) ||
           identifier.startsWith(u"com.apple.Safari.SafetyNet") ||
           (rules && ApplicationList::contains(rules->screenContextBlockedApps.join(u','), application)) ||
           ApplicationList::contains(Settings::shared().screenContextBlockedApps(), application);
}

void ScreenContextPrivacy::blockApp(const QString& entry)
{
    Setting<QString>& list = Settings::shared().screenContextBlockedApps;
    // Blank entries are ignored, and so are entries that differ from an existing one only in case
    // or outer spaces. Adding "Chat" to "Mail" gives "Mail,Chat", and an empty list gets no
    // leading comma.
    if (!entry.trimmed().isEmpty() && !ApplicationList::entries(list()).contains(entry.trimmed(), Qt::CaseInsensitive))
        list.set(list().isEmpty() ? entry : list() + u',' + entry);
}
