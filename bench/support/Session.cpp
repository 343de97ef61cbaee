/*
 * Builds a complete user session on disk and in the keyring, for programs that are started
 * afterwards. The constructor brings up the keyring, and `switchEverythingOn` then writes
 * settings, user files, the knowledge base and the encrypted stores through the same singletons
 * that the application uses. Whatever those hold in memory has to reach the disk before another
 * process can see it, hence the flushes and the shutdown along the way.
 */
#include "Session.h"

#include "actions/policy/ActionPolicyStore.h"
#include "base/Files.h"
#include "config/Settings.h"
#include "knowledge/RAGManager.h"
#include "mcp/MCPServerConfigStore.h"
#include "support/Await.h"
#include "support/ToolServer.h"

#include <QDir>

using namespace Qt::StringLiterals;

namespace {
void writeUserFiles()
{
    const QDir home = QDir::home();
    for (const QString& folder : {u"Maildir/cur"_s, u"Maildir/tmp"_s, u"Pictures/Screenshots"_s})
        home.mkpath(folder);
    writeFile(home.filePath(u"Maildir/new/1700000000.M1P1.host"_s),
              "From: ann@example.com\nSubject: Lunch\n\nAt one?\n");
    writeFile(home.filePath(u"notes/well.md"_s), "The well lies ten meters forward.");
    writeFile(home.filePath(u"notes/france.md"_s), "The capital of France is Paris.");
    // The event is two days ahead of the day of the run, so it is upcoming whenever the benchmark
    // runs.
    writeFile(home.filePath(u".calendars/Work/plan.ics"_s),
              "BEGIN:VCALENDAR\nBEGIN:VEVENT\nUID:plan\nSUMMARY:Plan\nDTSTART;TZID=Europe/Berlin:" +
                  QDate::currentDate().addDays(2).toString(u"yyyyMMdd").toUtf8() +
                  "T090000\nEND:VEVENT\nEND:VCALENDAR\n");
}

void save(auto& store, const auto& record)
{
    store.save(record);
    // Stops the whole run if the store doesn't load, because measurements with missing data would
    // mislead.
    if (!waitUntil([&] { return store.isLoaded(); }))
        qFatal("The keyring gives no key");
}
} // namespace

Session::Session(int& argc, char* argv[]) : m_application(argc, argv)
{
    // The members are built before this body runs, so the bus and the QApplication exist by now.
    m_bus.startKeyring("password");
}

void Session::switchEverythingOn()
{
    Settings& settings = Settings::shared();
    for (Setting<bool>* feature :
         {&settings.judgeEnabled, &settings.judgePathRewrite, &settings.judgePathChat, &settings.judgePathCodeGen,
          &settings.judgePathOrganizer, &settings.judgePathScreenshot, &settings.ragEnabled,
          &settings.userMemoryEnabled, &settings.screenContextEnabled, &settings.automationEnabled,
          &settings.automationEmailEnabled, &settings.automationMessagesEnabled, &settings.automationCalendarEnabled,
          &settings.meetingPrepEnabled, &settings.screenshotRenamerEnabled, &settings.mcpEnabled,
          &settings.clipboardStyleLearningEnabled, &settings.mobileCompanionEnabled,
          &settings.useEnglishSpeechRecognition})
        feature->set(true);
    settings.aiProvider.set(int(AIProvider::ollama));
    settings.judgeProvider.set(int(AIProvider::ollama));
    // Both providers above are Ollama, and this address leads them to the scripted server instead
    // of a real one.
    settings.ollamaBaseURL.set(m_ollama.server.url());
    settings.mobileCompanionPort.set(m_companionPort.number());
    settings.file().setValue(u"hasShownSettingsOnFirstLaunch"_s, true);
    // Other processes read the settings from the file, so they can't wait for a later write.
    settings.file().flush();

    writeUserFiles();
    await(RAGManager::shared().addSource(QDir::home().filePath(u"notes"_s), true));
    // Awaited one after the other, so that the source has been added before the manager shuts
    // down.
    await(RAGManager::shared().shutDown());
    save(MCPServerConfigStore::shared(), toolServer());
    save(ActionPolicyStore::shared(),
         ActionPolicy{.provider = ActionProviderType::calendar, .allowedActions = {ActionType::read}});
    SealedTable::flushAll();
}
