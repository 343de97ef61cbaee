/*
 * Measures how the policy manager window copes with a large audit log. It fills a temporary home
 * with policies and log entries, reads the whole log once to get a baseline in processor time,
 * then opens the window and triggers one user action after another. For each action it prints the
 * time until the spinner is gone, the processor time relative to the baseline, and the longest
 * stretch of work on the main thread. The actions share one window and one log, so each starts
 * from the state that the one before left.
 */
#include "actions/audit/ActionAuditLog.h"
#include "actions/policy/ActionPolicyStore.h"
#include "base/text/Translations.h"
#include "config/Settings.h"
#include "Seconds.h"
#include "support/Await.h"
#include "support/ScriptedSecretStore.h"
#include "ui/labels/Spinner.h"
#include "ui/Theme.h"
#include "workflows/manager/PagingBar.h"
#include "workflows/manager/PolicyManagerWindowController.h"
#include "workflows/WorkflowStore.h"

#include <QApplication>
#include <QComboBox>
#include <QPushButton>
#include <QTabBar>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

// Run it under an X server: tests/support/with-x build/bench/bench/AuditLogBench

namespace {
/// In processor time, which a busy machine distorts less than the clock.
double milliseconds(clockid_t clock)
{
    timespec time = {};
    clock_gettime(clock, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

/// Does something in the window, and waits until the page is there.
void measure(const char* what, const QWidget& window, double baseline, const std::function<void()>& act)
{
    // The process clock adds up all threads, while the thread clock counts only the calling one.
    // Work moved to another thread therefore raises the total but not the longest turn.
    const double before = milliseconds(CLOCK_PROCESS_CPUTIME_ID);
    double lastTurn = milliseconds(CLOCK_THREAD_CPUTIME_ID);
    double longestTurn = 0;
    const double waited = seconds([&] {
        act();
        std::ignore = waitUntil([&] {
            const double now = milliseconds(CLOCK_THREAD_CPUTIME_ID);
            // std::exchange stores this reading as the start of the next turn and returns the
            // start of the last one. Readings of 10, 12 and 40 ms give turns of 2 and 28, so 28 is
            // kept. The first turn includes act() itself, because lastTurn is read before it.
            longestTurn = std::max(longestTurn, now - std::exchange(lastTurn, now));
            return !window.findChild<Spinner*>()->isVisible();
        });
    });
    const double used = milliseconds(CLOCK_PROCESS_CPUTIME_ID) - before;
    printf("%s: %.0f ms, processor %.0f ms = %.2f times the baseline; main thread at most %.1f ms at once\n", what,
           waited * 1e3, used, used / baseline, longestTurn);
    // This pause comes after the figures are taken, so it counts towards no action.
    await(sleepFor(200ms));
}
} // namespace

int main(int argc, char* argv[])
{
    const QTemporaryDir home;
    // Must come before anything looks up a data folder. With XDG_DATA_HOME unset, Qt derives that
    // folder from HOME, which is now the temporary one.
    qputenv("HOME", home.path().toUtf8());
    qunsetenv("XDG_DATA_HOME");
    QApplication application(argc, argv);
    installTranslations();
    Theme::applyAppearance();
    ScriptedSecretStore secrets;
    KeychainManager keychain(secrets);
    ActionPolicyStore policies(home.path(), keychain);
    ActionAuditLog audit(home.path(), keychain);
    for (int index = 0; index < 1000; ++index)
        policies.save({.name = u"Policy %1"_s.arg(index), .allowedActions = allActionTypes()});
    // The remainders spread the entries evenly over four providers and the thousand policies saved
    // above. Entry 2345 gets provider 1 and "Policy 345".
    for (int index = 0; index < 100'000; ++index)
        audit.log({.request = {.provider = ActionProviderType(index % 4),
                               .parameters = {{u"to"_s, u"person%1@example.com"_s.arg(index)}},
                               .reasoning = u"User asked to answer the question about the meeting"_s},
                   .matchedPolicyName = u"Policy %1"_s.arg(index % 1000)});

    const double before = milliseconds(CLOCK_PROCESS_CPUTIME_ID);
    await(audit.loadAll());
    const double baseline = milliseconds(CLOCK_PROCESS_CPUTIME_ID) - before;
    printf("Baseline, reading, decrypting and decoding 100,000 rows: processor %.0f ms\n", baseline);

    WorkflowStore workflows(home.path(), keychain);
    PolicyManagerWindowController window(policies, audit, workflows, Settings::shared());
    window.showWindow();
    await(sleepFor(500ms));
    measure("First page", window, baseline, [&] { window.findChild<QTabBar*>()->setCurrentIndex(1); });
    measure("Next page", window, baseline,
            [&] { window.findChild<PagingBar*>()->findChildren<QPushButton*>().at(1)->click(); });
    measure("A new entry", window, baseline, [&] { audit.log({}); });
    measure("Filtered page", window, baseline, [&] { window.findChild<QComboBox*>()->setCurrentIndex(1); });
}
