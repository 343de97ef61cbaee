#include "panel/banner/BannerSlot.h"

#include "config/Settings.h"
#include "panel/banner/UpdateBanner.h"
#include "platform/KeyName.h"
#include "platform/KeyWatcher.h"
#include "platform/StatusItem.h"
#include "ui/controls/Button.h"
#include "ui/windows/Alert.h"
#include "updates/UpdateChecker.h"

#include <QVBoxLayout>

namespace {

/// Of the user's chords Quorin sees none without the keyboard, or without the key that they begin with.
bool lacksKeys()
{
    KeyWatcher& watcher = KeyWatcher::shared();
    return !watcher.isAvailable() || !watcher.hasKey(Settings::shared().holdKey());
}

Banner* newKeyboardBanner()
{
    const bool hasKeyboard = KeyWatcher::shared().isAvailable();
    const QString title = hasKeyboard
                              ? qtTrId("settings.holdKeyBanner.title").arg(keyName(Settings::shared().holdKey()))
                              : qtTrId("settings.keyboardBanner.title");
    const QString advice = hasKeyboard ? qtTrId("settings.holdKeyBanner.help") : qtTrId("settings.keyboardBanner.help");
    auto* banner = new Banner(Symbol::warning, title);
    banner->setSubtitle(hasKeyboard ? qtTrId("settings.holdKeyBanner.subtitle")
                                    : qtTrId("settings.keyboardBanner.subtitle"));
    auto* help = new Button(qtTrId("settings.keyboardBanner.button"));
    banner->addRow({help});
    QObject::connect(help, &Button::clicked, banner, [banner, title, advice] {
        start(tell(title, advice, banner), "telling how Quorin gets the keyboard");
    });
    return banner;
}

Banner* newTrayBanner()
{
    auto* banner = new Banner(Symbol::information, qtTrId("settings.trayBanner.title"));
    banner->setSubtitle(qtTrId("settings.trayBanner.subtitle"));
    return banner;
}

} // namespace

BannerSlot::BannerSlot(UpdateChecker& checker, QWidget* parent)
    : QWidget(parent), m_checker(checker), m_update(new UpdateBanner(checker)), m_keyboard(newKeyboardBanner()),
      m_tray(newTrayBanner())
{
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(Theme::step * 6, Theme::step, Theme::step * 6, Theme::step * 3);
    column->setSpacing(Theme::step * 2);
    for (QWidget* banner : QList<QWidget*>{m_update, m_keyboard, m_tray})
        column->addWidget(banner);
    refresh();
    m_again.callOnTimeout(this, &BannerSlot::refresh);
    connect(&checker, &UpdateChecker::changed, this, &BannerSlot::refresh);
    Settings::shared().holdKey.whenChanged(this, [this] { refresh(); });
    connect(m_update, &UpdateBanner::releaseNotesWanted, this, &BannerSlot::releaseNotesWanted);
}

void BannerSlot::refresh()
{
    // A skipped version can be downloaded all the same, from the alert of a manual check.
    const bool showsUpdate = m_checker.shouldShowUpdateNotification() || m_checker.isDownloading();
    const bool lacksKeyboard = lacksKeys();
    const bool lacksTray = !StatusItem::shared().isAvailable();
    m_update->setVisible(showsUpdate);
    m_keyboard->setVisible(!showsUpdate && lacksKeyboard);
    m_tray->setVisible(!showsUpdate && lacksTray);
    setVisible(showsUpdate || lacksKeyboard || lacksTray);
}

void BannerSlot::showEvent(QShowEvent* event)
{
    m_again.start(1s);
    QWidget::showEvent(event);
}

void BannerSlot::hideEvent(QHideEvent* event)
{
    m_again.stop();
    QWidget::hideEvent(event);
}
