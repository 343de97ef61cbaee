#include "app/AppDelegate.h"

#include "ai/CurrentAIService.h"
#include "ai/usage/MonthlySpendingCheck.h"
#include "ai/usage/UsageTrackingStore.h"
#include "app/Connections.h"
#include "base/Error.h"
#include "base/Log.h"
#include "config/CloudAuditLogger.h"
#include "config/EnterpriseConfigManager.h"
#include "config/Settings.h"
#include "panel/MenuBarPopover.h"
#include "platform/LoginItem.h"
#include "platform/Notifier.h"
#include "platform/StatusItem.h"
#include "ui/Alert.h"
#include "ui/QuestionWindow.h"
#include "ui/Theme.h"

#include <QApplication>

using namespace Qt::StringLiterals;

namespace {
const QString normalIcon = u":/icons/tray.svg"_s;
const QString recordingIcon = u":/icons/tray-recording.svg"_s;
} // namespace

void AppDelegate::startUp()
{
    Theme::applyAppearance();
    const auto end = [this] { start(shutDown(), "shutting down"); };
    connect(&m_terminationSignals, &TerminationSignals::received, this, end);
    connect(qApp, &QGuiApplication::commitDataRequest, this, end);
    connect(&MenuBarPopover::shared(), &MenuBarPopover::quitRequested, this, end);

    EnterpriseConfigManager::shared();
    CurrentAIService::shared();
    connectAreas();
    listen();
    showStatusItem();
    startAtLoginFromTheFirstRunOn();
    showSettingsOnFirstLaunch();
    UsageTrackingStore::shared().prune();
    start(MonthlySpendingCheck::shared().run(), "checking the month's spending");
    start(checkAIService(), "checking the language model");
}

Task<> AppDelegate::shutDown()
{
    if (std::exchange(m_isEnding, true))
        co_return;
    setUserPresent(false);
    Settings::shared().file().flush();
    UsageTrackingStore::shared().flush();
    co_await CloudAuditLogger::shared().flush();
    QCoreApplication::exit();
}

void AppDelegate::listen()
{
    m_audioManager = std::make_unique<AudioManager>();
    const AudioManager* const manager = m_audioManager.get();
    StatusItem& item = StatusItem::shared();
    connect(manager, &AudioManager::recordingStarted, &item, [&item] { item.setIcon(QIcon(recordingIcon)); });
    connect(manager, &AudioManager::recordingStopped, &item, [&item] { item.setIcon(QIcon(normalIcon)); });
    connect(manager, &AudioManager::failed, this, [](const QString& message) {
        start(warn(qtTrId("error.recordingError"), message), "telling why nothing was recorded");
    });
    if (!KeyWatcher::shared().isAvailable())
        start(Notifier::shared().show(qtTrId("error.noKeyboard.title"), qtTrId("error.noKeyboard.message")),
              "telling that the keyboard can't be seen");
}

void AppDelegate::showStatusItem()
{
    StatusItem& item = StatusItem::shared();
    item.setIcon(QIcon(normalIcon));
    item.setToolTip(QCoreApplication::applicationName());
    connect(&item, &StatusItem::clicked, &MenuBarPopover::shared(), &MenuBarPopover::toggle);
}

void AppDelegate::showSettingsOnFirstLaunch()
{
    const QString done = u"hasShownSettingsOnFirstLaunch"_s;
    SettingsFile& settings = Settings::shared().file();
    if (settings.value<bool>(done))
        return;
    settings.setValue(done, true);
    // The tray needs a moment to give the icon its place.
    QTimer::singleShot(500, &MenuBarPopover::shared(), &MenuBarPopover::open);
}

void AppDelegate::startAtLoginFromTheFirstRunOn()
{
    const QString done = u"hasRegisteredLoginItem"_s;
    SettingsFile& settings = Settings::shared().file();
    if (settings.value<bool>(done))
        return;
    try {
        LoginItem::shared().setEnabled(true);
        settings.setValue(done, true);
    } catch (const Error& error) {
        logLine(u"[Quorin] Failed to set login item: %1"_s.arg(error.message()));
    }
}

Task<> AppDelegate::checkAIService()
{
    if (const std::optional<QString> problem = co_await CurrentAIService::shared().check()) {
        logLine(u"[Quorin] No language model answers: "_s + *problem);
        co_await Notifier::shared().show(qtTrId("aiService.unavailable.title"), *problem);
    }
}
