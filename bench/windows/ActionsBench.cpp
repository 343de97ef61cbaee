/*
 * Measures three stages of an action: reading the calendar, deciding by policy, and showing the
 * approval window. The first two count processor time and call the components directly. The last
 * counts time by the clock and goes through ChatController, from a typed command to a dialog on
 * the screen. It needs the settings, the providers and a policy in place before the command is
 * given.
 */
#include "actions/ActionCoordinator.h"
#include "actions/ActionServices.h"
#include "actions/policy/ActionPolicyStore.h"
#include "base/Files.h"
#include "BenchApplication.h"
#include "chat/ChatController.h"
#include "platform/Calendar.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedSecretStore.h"
#include "Timing.h"

#include <fstream>
#include <libical/ical.h>
#include <QDialog>
#include <QDir>
#include <QWindow>
#include <sstream>

using namespace Qt::StringLiterals;

namespace {
/// Creates 5,000 calendar files that cover three years. Every fiftieth event repeats weekly.
void fillCalendar(const QString& folder)
{
    QDir().mkpath(folder);
    for (int index = 0; index < 5000; ++index) {
        // The offsets run from -900 to 99 days and repeat every 1,000 files, so each day has five
        // events. Index 950, for example, falls 50 days ahead.
        const QString day = QDate::currentDate().addDays(index % 1000 - 900).toString(u"yyyyMMdd");
        std::ofstream(u"%1/%2.ics"_s.arg(folder).arg(index).toStdString())
            << u"BEGIN:VCALENDAR\r\nVERSION:2.0\r\nPRODID:bench\r\nBEGIN:VEVENT\r\nUID:event-%1\r\n"
               "DTSTAMP:20250101T000000Z\r\nDTSTART;TZID=Europe/Berlin:%2T090000\r\n"
               "DTEND;TZID=Europe/Berlin:%2T100000\r\nSUMMARY:Meeting %1\r\nLOCATION:Room 4\r\n"
               "DESCRIPTION:What is to be discussed\r\n%3END:VEVENT\r\nEND:VCALENDAR\r\n"_s
                   .arg(QString::number(index), day, index % 50 ? u""_s : u"RRULE:FREQ=WEEKLY\r\n"_s)
                   .toStdString();
    }
}

void measureCalendar(const QString& folder)
{
    fillCalendar(folder + u"/Work"_s);
    const QDateTime now = QDateTime::currentDateTime();
    // Starts far above any real time, so the first round replaces it. The minimum of five rounds
    // is the one least disturbed by other work.
    double plain = 1e9, first = 1e9, again = 1e9;
    for (int round = 0; round < 5; ++round) {
        // The baseline reads and parses every file with libical alone, and frees each component at
        // once.
        plain = std::min(plain, processorMilliseconds(Threads::all, [&] {
                             for (const auto& file :
                                  std::filesystem::directory_iterator((folder + u"/Work"_s).toStdString())) {
                                 std::stringstream text;
                                 text << std::ifstream(file.path()).rdbuf();
                                 icalcomponent_free(icalparser_parse_string(text.str().c_str()));
                             }
                         }));
        // A new Calendar in each round has nothing in memory, so the first reading is a full one.
        // The second uses the same object and shows what a repeated query costs when no file has
        // changed.
        const std::unique_ptr<Calendar> calendar = Calendar::inFolder(folder);
        const auto readWeek = [&] { await(calendar->events(now, now.addDays(7), {})); };
        first = std::min(first, processorMilliseconds(Threads::all, readWeek));
        again = std::min(again, processorMilliseconds(Threads::all, readWeek));
    }
    printf("A week out of 5,000 files: %.0f ms, %.2f times libical's parsing; unchanged: %.0f ms\n", first,
           first / plain, again);
}

/// The worst case: every policy is checked, and only its pattern doesn't match.
void measurePolicies()
{
    QList<ActionPolicy> policies;
    for (int index = 0; index < 1000; ++index)
        policies.append({.allowedActions = {ActionType::send},
                         .scopeDomains = {u"example.org"_s, u"example.com"_s},
                         .blockedContentPatterns = {u"secret|code %1"_s.arg(index)}});
    const ActionRequest request{.actionType = ActionType::send, .parameters = {{u"body"_s, u"It is a secret"_s}}};
    const auto decide = [&] { PolicyEngine::evaluate(request, {u"anna@example.com"_s}, policies); };
    // Measured in a statement of its own, because the order in which printf's arguments are
    // evaluated isn't specified. The second decision, inside printf, finds the patterns compiled.
    const double first = processorMilliseconds(Threads::all, decide);
    printf("A decision among 1,000 policies: %.2f ms; the first, which compiles their patterns: %.1f ms\n",
           processorMilliseconds(Threads::all, decide), first);
}

void measureWindow()
{
    Settings::shared().automationEnabled.set(true);
    Settings::shared().automationCalendarEnabled.set(true);
    registerActionProviders(ActionCoordinator::shared(), Settings::shared());
    // Allows only reading, which is what the command below asks for.
    ActionPolicyStore::shared().save({.provider = ActionProviderType::calendar, .allowedActions = {ActionType::read}});
    ChatController::shared().allowActions();
    for (int round = 1; round <= 3; ++round) {
        QDialog* question = nullptr;
        const double time = seconds([&] {
            ChatController::shared().handleFollowUp(u"show my schedule for 3 days"_s);
            std::ignore = waitUntil([&] {
                // A window is visible as soon as show() is called, but exposed only once the
                // window system displays it. isVisible() comes first because a widget that was
                // never shown may have no window handle. For a window that isn't a dialog the cast
                // gives null, and the wait goes on.
                for (QWidget* window : QApplication::topLevelWidgets())
                    if (window->isVisible() && window->windowHandle()->isExposed())
                        question = qobject_cast<QDialog*>(window);
                return question;
            });
        });
        printf("From the command to the approval window, time %d: %.0f ms\n", round, time * 1e3);
        // Declines the action and closes the dialog, so that the next round has to open a new one.
        // The pause after it lies outside the measured time.
        question->reject();
        await(sleepFor(200ms));
    }
}
} // namespace

int main(int argc, char* argv[])
{
    const BenchApplication application(argc, argv);
    // Comes before the first use of ActionPolicyStore::shared() in measureWindow.
    install<SecretStore, ScriptedSecretStore>();
    measureCalendar(QDir::home().filePath(u"calendars"_s));
    measurePolicies();
    measureWindow();
}
