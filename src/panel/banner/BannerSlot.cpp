#include "panel/banner/BannerSlot.h"

#include "config/Settings.h"
#include "panel/banner/KeyboardSetup.h"
#include "panel/banner/UpdateBanner.h"
#include "platform/KeyName.h"
#include "platform/KeyPermission.h"
#include "platform/KeyWatcher.h"
#include "platform/StatusItem.h"
#include "ui/controls/Button.h"
#include "ui/windows/Alert.h"
#include "updates/UpdateChecker.h"

#include <QVBoxLayout>

namespace {

bool isKeyboardInaccessible()
{
    return !KeyPermission::shared().obstacle().isEmpty();
}

/// Whether the keyboard lacks the key that starts all of the user's shortcuts.
bool lacksHoldKey()
{
    KeyWatcher& watcher = KeyWatcher::shared();
    return watcher.isAvailable() && watcher.hasHoldKey() && !watcher.hasKey(Settings::shared().holdKey());
}

/// Ignores the extension that tells Quorin which window is active, because most features work without it.
bool lacksPermission()
{
    const QList<KeyPermission::Step> missingSteps = KeyPermission::shared().missingSteps();
    return !missingSteps.isEmpty() && missingSteps != QList{KeyPermission::Step::windows};
}

Banner* newWarning(const QString& title, const QString& subtitle, const QString& button,
                   std::function<Task<>(Banner*)> clicked)
{
    auto* banner = new Banner(Symbol::warning, title);
    banner->setSubtitle(subtitle);
    auto* help = new Button(button);
    banner->addRow({help});
    QObject::connect(help, &Button::clicked, banner,
                     [banner, clicked] { start(clicked(banner), "explaining how to set up the keyboard"); });
    return banner;
}

Banner* newHoldKeyBanner()
{
    const QString title = qtTrId("settings.holdKeyBanner.title").arg(keyName(Settings::shared().holdKey()));
    return newWarning(title, qtTrId("settings.holdKeyBanner.subtitle"), qtTrId("settings.keyboardBanner.button"),
                      [title](Banner* banner) { return tell(title, qtTrId("settings.holdKeyBanner.help"), banner); });
}

Banner* newObstacleBanner()
{
    const QString title = qtTrId("settings.keyboardBanner.title");
    return newWarning(title, qtTrId("settings.keyboardBanner.subtitle"), qtTrId("settings.keyboardBanner.button"),
                      [title](Banner* banner) { return tell(title, KeyPermission::shared().obstacle(), banner); });
}

Banner* newPermissionBanner()
{
    return newWarning(qtTrId("settings.permissionBanner.title"), qtTrId("settings.permissionBanner.subtitle"),
                      qtTrId("settings.permissionBanner.button"), [](Banner* banner) { return setUpKeyboard(banner); });
}

Banner* newExtensionBanner()
{
    const QString title = qtTrId("settings.extensionBanner.title");
    return newWarning(
        title, qtTrId("settings.extensionBanner.subtitle"), qtTrId("settings.keyboardBanner.button"),
        [title](Banner* banner) { return tell(title, KeyPermission::shared().extensionProblem(), banner); });
}

bool hasExtensionFailed()
{
    return !KeyPermission::shared().extensionProblem().isEmpty();
}

Banner* newTrayBanner()
{
    auto* banner = new Banner(Symbol::information, qtTrId("settings.trayBanner.title"));
    banner->setSubtitle(qtTrId("settings.trayBanner.subtitle"));
    return banner;
}

bool lacksTray()
{
    return !StatusItem::shared().isAvailable();
}

} // namespace

BannerSlot::BannerSlot(UpdateChecker& checker, QWidget* parent)
    : QWidget(parent), m_checker(checker), m_updateBanner(new UpdateBanner(checker)),
      m_notices{{newObstacleBanner(), isKeyboardInaccessible},
                {newPermissionBanner(), lacksPermission},
                {newExtensionBanner(), hasExtensionFailed},
                {newHoldKeyBanner(), lacksHoldKey},
                {newTrayBanner(), lacksTray}}
{
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(Theme::step * 6, Theme::step, Theme::step * 6, Theme::step * 3);
    column->addWidget(m_updateBanner);
    for (const Notice& notice : m_notices)
        column->addWidget(notice.banner);
    refresh();
    m_recheckTimer.callOnTimeout(this, &BannerSlot::refresh);
    connect(&checker, &UpdateChecker::changed, this, &BannerSlot::refresh);
    connect(&KeyPermission::shared(), &KeyPermission::changed, this, &BannerSlot::refresh);
    Settings::shared().holdKey.whenChanged(this, [this] { refresh(); });
    connect(m_updateBanner, &UpdateBanner::releaseNotesRequested, this, &BannerSlot::releaseNotesRequested);
}

void BannerSlot::refresh()
{
    // A download shows up even if the user has skipped that version, because it can be started from a manual check.
    const bool showsUpdate = m_checker.shouldShowUpdateNotification() || m_checker.isDownloading();
    m_updateBanner->refresh();
    m_updateBanner->setVisible(showsUpdate);
    bool hasBanner = showsUpdate;
    for (const Notice& notice : m_notices) {
        const bool shouldShow = notice.shouldShow();
        notice.banner->setVisible(shouldShow && !showsUpdate);
        hasBanner = hasBanner || shouldShow;
    }
    setVisible(hasBanner);
}

void BannerSlot::showEvent(QShowEvent* event)
{
    m_recheckTimer.start(1s);
    QWidget::showEvent(event);
}

void BannerSlot::hideEvent(QHideEvent* event)
{
    m_recheckTimer.stop();
    QWidget::hideEvent(event);
}
