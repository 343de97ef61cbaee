#include "app/AppDelegate.h"

#include "actions/ActionCoordinator.h"
#include "actions/ActionServices.h"
#include "actions/audit/ActionAuditLog.h"
#include "actions/policy/ActionPolicyStore.h"
#include "ai/CurrentAIService.h"
#include "ai/usage/MonthlySpendingCheck.h"
#include "ai/usage/UsageTrackingStore.h"
#include "app/Connections.h"
#include "app/Unfinished.h"
#include "base/Error.h"
#include "base/http/Http.h"
#include "base/Log.h"
#include "chat/ChatController.h"
#include "clipboard/ClipboardMonitor.h"
#include "commands/CustomCommandManager.h"
#include "companion/MobileCompanionController.h"
#include "config/CloudAuditLogger.h"
#include "config/EnterpriseConfigManager.h"
#include "config/Settings.h"
#include "knowledge/RAGManager.h"
#include "mcp/MCPServerConfigStore.h"
#include "mcp/MCPServerManager.h"
#include "memory/UserMemoryMaintenance.h"
#include "organizer/DirectoryOrganizerController.h"
#include "panel/banner/KeyboardSetup.h"
#include "panel/MenuBarPopover.h"
#include "platform/HistoryChord.h"
#include "platform/KeyPermission.h"
#include "platform/LoginItem.h"
#include "platform/Notifier.h"
#include "remote/RemoteQuorinMacService.h"
#include "screen/ScreenCaptureService.h"
#include "screen/ScreenContextPrivacy.h"
#include "screenshots/ScreenshotMonitor.h"
#include "storage/SealedTable.h"
#include "storage/UnfinishedTexts.h"
#include "ui/Theme.h"
#include "ui/windows/Attention.h"
#include "ui/windows/QuestionWindow.h"
#include "updates/UpdateChecker.h"
#include "wizard/CodeGenerationController.h"
#include "workflows/scheduler/AutomationScheduler.h"
#include "workflows/scheduler/ReminderNotifier.h"
#include "workflows/WorkflowHandOff.h"

#include <QApplication>
#include <QWindow>

using namespace Qt::StringLiterals;

namespace {
/// The setting with the computer on which Quorin last had a login item, or with an empty string if it had none. If the
/// settings are copied to another computer, the login item has to be added there, too.
const QString loginMachineKey = u"loginMachine"_s;

QString machineId()
{
    return QString::fromLatin1(QSysInfo::machineUniqueId());
}
} // namespace

void AppDelegate::startUp(bool isLogin)
{
    Theme::applyAppearance();
    Attention::startTracking();
    const auto end = [this] { start(shutDown(), "shutting down"); };
    connect(&m_terminationSignals, &TerminationSignals::received, this, end);
    connect(&m_session, &DesktopSession::savingRequested, this, &AppDelegate::saveSession);
    connect(&m_session, &DesktopSession::ended, this, end);
    connect(&MenuBarPopover::shared(), &MenuBarPopover::quitRequested, this, [this] { start(quit(), "quitting"); });

    if (const auto& rules = EnterpriseConfigManager::shared().enterpriseState())
        std::ranges::for_each(rules->screenContextBlockedApps, ScreenContextPrivacy::blockApp);
    AIServiceFactory::setRemoteComputer(RemoteQuorinMacService::asRemoteComputer());
    CurrentAIService::shared();
    m_audioManager = std::make_unique<AudioManager>();
    connectAreas(*m_audioManager);
    CustomCommandManager::shared().prepareBuiltInCommands();
    setUpLoginItem();
    const bool areSettingsShown = showSettingsAtStart(isLogin);
    if (!areSettingsShown) // the settings show the problem, too
        reportKeyboardProblem();
    UsageTrackingStore::shared().prune();
    start(MonthlySpendingCheck::shared().run(), "checking the month's spending");
    UserMemoryMaintenance::runAtStart();
    // Draw the icon first: loading the libraries for HTTP and TLS takes longer than everything else here.
    callAfter(100ms, this, [this, areSettingsShown] { startNetwork(areSettingsShown); });
    ClipboardMonitor::shared().followSettings();
    HistoryChord::shared().claim(); // the Clipboard page says so if the shortcut is taken
    startActions();
    start(Unfinished::tell(), "reporting unfinished work from the last session");
    saveTextWhileTyping();
    ScreenshotMonitor::shared().followSettings();
    // Wait for the icon, because loading the certificate authorities takes 40 ms.
    callAfter(1s, this, [] { start(UpdateChecker::shared().checkForUpdates(), "checking for updates"); });
    UpdateChecker::shared().startPeriodicChecks();
    AutomationScheduler::shared().followSettings();
    ReminderNotifier::shared();
}

void AppDelegate::flushStores()
{
    SealedTable::flushAll();
    Settings::shared().file().flush();
    UsageTrackingStore::shared().flush();
}

void AppDelegate::saveSession()
{
    Unfinished::saveUnsentTexts();
    m_audioManager->saveWords();
    flushStores();
    // Don't return before running actions have ended. The desktop waits for this function, but after that, some
    // desktops end a program within a tenth of a second.
    const Task<> changes = ActionCoordinator::shared().whenChangesEnded();
    while (!changes.isReady())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    flushStores();
}

Task<> AppDelegate::quit()
{
    if (co_await Unfinished::mayQuit())
        co_await shutDown();
}

Task<> AppDelegate::shutDown()
{
    if (std::exchange(m_isEnding, true))
        co_return;
    Q_EMIT ending();
    m_textSaveTimer.reset(); // once the windows have closed, there would be no texts left to save
    Unfinished::saveUnsentTexts();
    UnfinishedTexts::shared().keepAll();
    m_audioManager->saveWords();
    WorkflowHandOff::shared().shutDown();
    setUserPresent(false);
    UpdateChecker::shared().cancelDownload();
    AutomationScheduler::shared().shutDown();
    co_await CodeGenerationController::shared().shutDown();
    ChatController::shared().storeUnanswered();
    Settings::shared().file().setValue(loginMachineKey, LoginItem::shared().isEnabled() ? machineId() : QString());
    Unfinished::saveActions(ChatController::shared().unansweredRequests());
    flushStores(); // save now, because the desktop may end Quorin during the waits below
    co_await ActionCoordinator::shared().endProposals();
    Unfinished::saveActions(ChatController::shared().unansweredRequests());
    flushStores();
    co_await CustomCommandManager::shared().flush();
    co_await CloudAuditLogger::shared().flush();
    co_await ScreenCaptureService::shared().shutDown();
    co_await DirectoryOrganizerController::shared().shutDown();
    co_await ScreenshotMonitor::shared().shutDown();
    co_await RAGManager::shared().shutDown();
    co_await MobileCompanionController::shared().shutDown();
    co_await MCPServerManager::shared().shutdownAll();
    flushStores();
    QCoreApplication::exit();
}

void AppDelegate::saveTextWhileTyping()
{
    m_textSaveTimer = std::make_unique<QTimer>();
    m_textSaveTimer->callOnTimeout(&Unfinished::saveUnsentTexts);
    connect(qGuiApp, &QGuiApplication::focusWindowChanged, m_textSaveTimer.get(), [this](const QWindow* window) {
        if (window)
            return m_textSaveTimer->start(2s);
        m_textSaveTimer->stop();
        Unfinished::saveUnsentTexts();
    });
}

void AppDelegate::reportKeyboardProblem()
{
    // Some desktops need a moment to report what they allow.
    callAfter(1s, this, [] {
        const QString obstacle = KeyPermission::shared().obstacle();
        if (obstacle.isEmpty() && KeyWatcher::shared().isAvailable())
            return;
        const auto help = [] {
            MenuBarPopover::shared().open();
            start(setUpKeyboard(&MenuBarPopover::shared()), "setting up the keyboard");
        };
        start(Notifier::shared().show(qtTrId("error.noKeyboard.title"),
                                      obstacle.isEmpty() ? qtTrId("error.noKeyboard.message") : obstacle, help),
              "reporting that shortcuts don't work");
    });
}

bool AppDelegate::showSettingsAtStart(bool isLogin)
{
    const QString doneKey = u"hasShownSettingsOnFirstLaunch"_s;
    SettingsFile& settings = Settings::shared().file();
    // After the settings were reset, the user has to see the notification about it, not a welcome.
    const bool isFirstLaunch = !settings.value<bool>(doneKey) && !settings.wasReset();
    if (!isFirstLaunch && isLogin)
        return false;
    if (isFirstLaunch) {
        settings.setValue(doneKey, true);
        // Choose Ollama, because the default provider doesn't exist on Linux, and Ollama's page helps users who don't
        // have a model yet.
        if (!settings.contains(u"aiProvider"_s))
            Settings::shared().aiProvider.set(int(AIProvider::ollama));
    }
    // The tray needs a moment to place the icon.
    callAfter(500ms, this, [this, isFirstLaunch] {
        // On a slow computer, the user may already be working. Opening the settings would take the keyboard focus while
        // they type.
        if (isFirstLaunch || !(m_audioManager->isBusy() || Attention::isTypingElsewhere()))
            MenuBarPopover::shared().open(isFirstLaunch);
        if (isFirstLaunch)
            start(setUpKeyboard(&MenuBarPopover::shared()), "setting up the keyboard");
    });
    return true;
}

void AppDelegate::setUpLoginItem()
{
    const QString doneKey = u"hasRegisteredLoginItem"_s;
    SettingsFile& settings = Settings::shared().file();
    const QString loginMachine = settings.value<QString>(loginMachineKey);
    const bool hasMoved = !loginMachine.isEmpty() && loginMachine != machineId();
    try {
        LoginItem::shared().renew();
        // If the settings were damaged, don't add the login item again: it still exists, unless the user has turned it
        // off.
        if ((settings.value<bool>(doneKey) && !hasMoved) || settings.wasReset())
            return;
        LoginItem::shared().setEnabled(true);
        settings.setValue(doneKey, true);
        settings.setValue(loginMachineKey, machineId());
    } catch (const Error& error) {
        logLine(u"[Quorin] Failed to set login item: %1"_s.arg(error.message()));
    }
}

void AppDelegate::startNetwork(bool areSettingsShown)
{
    if (m_isEnding)
        return;
    connect(&m_network, &NetworkWatcher::changed, this, &Http::noteNetworkChange);
    start(RAGManager::shared().prepare(), "preparing the knowledge base");
    start(MobileCompanionController::shared().applySettings(), "starting the companion server");
    start(checkAIService(areSettingsShown), "checking the language model");
}

void AppDelegate::startActions()
{
    registerActionProviders(ActionCoordinator::shared(), Settings::shared());
    // Opening these stores requires the keyring, so don't do that for users without actions.
    const auto& rules = EnterpriseConfigManager::shared().enterpriseState();
    if (Settings::shared().automationEnabled() || (rules && !rules->actionPolicies.isEmpty())) {
        ActionPolicyStore::shared();
        ActionAuditLog::shared();
    }
    if (rules && !rules->mcpServers.isEmpty())
        MCPServerConfigStore::shared();
}

Task<> AppDelegate::checkAIService(bool areSettingsShown)
{
    std::optional<QString> problem = co_await CurrentAIService::shared().check();
    if (problem) {
        // After a login, Wi-Fi and Ollama often need longer than Quorin.
        co_await happened(&m_network, &NetworkWatcher::joined, 20s);
        problem = co_await CurrentAIService::shared().check();
    }
    if (problem) {
        logLine(u"No language model responds: "_s + *problem);
        // The settings already show problems with Ollama and paired computers, and a notification would cover them.
        const AIProvider provider = CurrentAIService::shared().get()->provider();
        if (!areSettingsShown || !info(provider).keyAccount.isEmpty())
            co_await Notifier::shared().show(qtTrId("aiService.unavailable.title"), *problem,
                                             [] { MenuBarPopover::shared().open(true); });
    }
}
