/*
 * Fills a policy store and an audit log with many entries, then measures how the manager window
 * pages through the log. The cost of loading the whole log once serves as the baseline, and every
 * step in the window is reported as a multiple of it. The steps build on each other: the first
 * opens the tab that the later ones act on.
 */
#include "actions/audit/ActionAuditLog.h"
#include "actions/policy/ActionPolicyStore.h"
#include "BenchApplication.h"
#include "config/Settings.h"
#include "support/Await.h"
#include "support/ScriptedSecretStore.h"
#include "Timing.h"
#include "ui/labels/Spinner.h"
#include "workflows/manager/AuditLogTabView.h"
#include "workflows/manager/PagingBar.h"
#include "workflows/manager/PolicyManagerWindowController.h"
#include "workflows/WorkflowStore.h"

#include <QComboBox>
#include <QDir>
#include <QPushButton>
#include <QTabBar>

using namespace Qt::StringLiterals;

namespace {
/// Does something in the window, and waits until the page is shown.
void measure(const char* what, const QWidget& window, double baseline, const std::function<void()>& act)
{
    const double before = processorMilliseconds(Threads::all);
    // Read before act(), so the work that act() does on the main thread counts towards the first
    // turn.
    double lastTurn = processorMilliseconds(Threads::thisOne);
    double longestTurn = 0;
    const double waited = seconds([&] {
        act();
        std::ignore = waitUntil([&] {
            const double now = processorMilliseconds(Threads::thisOne);
            // exchange() stores the new reading and returns the previous one. Checks at 10, 12 and
            // 40 ms give turns of 2 and 28 ms, and 28 is kept. Processor time is used, so idle
            // waiting between checks doesn't count as blocking.
            longestTurn = std::max(longestTurn, now - std::exchange(lastTurn, now));
            // A hidden spinner is taken as the sign that the page is ready.
            return !window.findChild<Spinner*>()->isVisible();
        });
    });
    const double used = processorMilliseconds(Threads::all) - before;
    printf("%s: %.0f ms, processor %.0f ms = %.2f times the baseline; main thread at most %.1f ms at once\n", what,
           waited * 1e3, used, used / baseline, longestTurn);
    // Lets remaining work finish, so that it isn't charged to the next measurement.
    await(sleepFor(200ms));
}
} // namespace

int main(int argc, char* argv[])
{
    const BenchApplication application(argc, argv);
    // Locals are destroyed in reverse order, so the window goes before the stores it shows, and
    // the stores before the keychain and its secrets.
    ScriptedSecretStore secrets;
    KeychainManager keychain(secrets);
    ActionPolicyStore policies(QDir::homePath(), keychain);
    ActionAuditLog audit(QDir::homePath(), keychain);
    for (int index = 0; index < 1000; ++index)
        policies.save({.name = u"Policy %1"_s.arg(index), .allowedActions = allActionTypes()});
    // The providers take turns through four values and the policy names through 1,000, so each
    // policy is named by 100 entries.
    for (int index = 0; index < 100'000; ++index)
        audit.log({.request = {.provider = ActionProviderType(index % 4),
                               .parameters = {{u"to"_s, u"person%1@example.com"_s.arg(index)}},
                               .reasoning = u"User asked to answer the question about the meeting"_s},
                   .matchedPolicyName = u"Policy %1"_s.arg(index % 1000)});

    const double before = processorMilliseconds(Threads::all);
    await(audit.loadAll());
    const double baseline = processorMilliseconds(Threads::all) - before;
    printf("Baseline, reading, decrypting and decoding 100,000 rows: processor %.0f ms\n", baseline);

    WorkflowStore workflows(QDir::homePath(), keychain);
    PolicyManagerWindowController window(policies, audit, workflows, Settings::shared());
    window.showWindow();
    // Gives the window time to open, so that its start isn't part of the first page.
    await(sleepFor(500ms));
    measure("First page", window, baseline, [&] { window.findChild<QTabBar*>()->setCurrentIndex(1); });
    measure("Next Page", window, baseline,
            [&] { window.findChild<PagingBar*>()->findChildren<QPushButton*>().at(1)->click(); });
    // An empty entry is enough to make the open page refresh.
    measure("A new entry", window, baseline, [&] { audit.log({}); });
    measure("Filtered page", window, baseline,
            [&] { window.findChild<AuditLogTabView*>()->findChild<QComboBox*>()->setCurrentIndex(1); });
}
