/*
 * Checks how a set of wizard choices becomes starter policies, and how the onboarding wizard
 * stores such choices when it is run repeatedly. The first test turns setups into policies in
 * memory and compares them as one-line texts. The second clicks through the real window by button
 * text, with a policy store and settings in a temporary folder. Its steps share that state, so the
 * expected results depend on the runs before them.
 */
#include "actions/setup/AutomationSetup.h"

#include "actions/policy/ActionPolicyStore.h"
#include "actions/setup/AutomationOnboardingWindowController.h"
#include "config/Settings.h"
#include "support/ScriptedSecretStore.h"

#include <gmock/gmock.h>
#include <QAbstractButton>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using testing::ElementsAre;
using enum ActionProviderType;

namespace {
/// "name mode priority count-of-actions domains hours" for every active policy.
std::vector<std::string> summary(const QList<ActionPolicy>& policies)
{
    std::vector<std::string> lines;
    for (const ActionPolicy& policy : policies) {
        QStringList words{policy.name, rawValue(policy.approvalMode), QString::number(policy.priority),
                          QString::number(policy.allowedActions.size())};
        words << policy.scopeDomains;
        // Without a time window no word is added. The weekday limit shows as a "w" directly after
        // the hours, so 0 to 24 on weekdays reads "0-24w".
        if (const auto hours = policy.scopeTimeWindow)
            words << u"%1-%2"_s.arg(hours->startHour).arg(hours->endHour) + (hours->weekdaysOnly ? u"w"_s : u""_s);
        if (policy.isActive)
            lines.push_back(words.join(u' ').toStdString());
    }
    return lines;
}
} // namespace

TEST(AutomationSetupTest, AppliesDomainLimitsOnlyToRecipients)
{
    // The domain text has stray blanks and an empty entry, which must vanish. The weekday limit
    // alone still needs a window, hence "0-24w".
    AutomationSetup setup{.providers = {email, calendar}, .domains = u" a.org,, b.org "_s, .isWeekdaysOnly = true};
    EXPECT_THAT(summary(setup.starterPolicies()),
                ElementsAre("Setup — Email confirm 50 9 a.org b.org 0-24w", "Setup — Email Own confirm 50 4 0-24w",
                            "Setup — Calendar confirm 50 9 0-24w"));
    setup = {{email}, SafetyLevel::moderate, u"a.org"_s};
    EXPECT_THAT(summary(setup.starterPolicies()),
                ElementsAre("Setup — Email Read auto 10 1", "Setup — Email Write confirm 20 6 a.org",
                            "Setup — Email Own confirm 20 3"));
    // The fourth value limits the hours to 9-17 on any day, so no "w" follows.
    setup = {{messages}, SafetyLevel::moderate, u"a.org"_s, true};
    EXPECT_THAT(summary(setup.starterPolicies()),
                ElementsAre("Setup — Messages Read auto 10 1 9-17", "Setup — Messages Write confirm 20 6 a.org 9-17"));
}

TEST(AutomationSetupTest, ReplacesPoliciesWhenRunAgain)
{
    ScriptedSecretStore secrets;
    KeychainManager keychain(secrets);
    const QTemporaryDir folder;
    ActionPolicyStore policies(folder.path(), keychain);
    Settings settings(folder.filePath(u"settings.json"_s), keychain);
    AutomationOnboardingWindowController wizard(policies, settings);
    const auto press = [&](const QString& buttons) {
        for (const QString& text : buttons.split(u',')) {
            // Buttons are looked up again for each label, because the click before may have
            // changed them. A missing label ends just this lambda, not the test.
            const auto all = wizard.findChildren<QAbstractButton*>();
            const auto button = std::ranges::find(all, text, &QAbstractButton::text);
            ASSERT_NE(button, all.end()) << qPrintable(text);
            (*button)->click();
        }
    };
    const auto run = [&](const QString& buttons) {
        wizard.showWindow();
        press(buttons);
        EXPECT_FALSE(wizard.isVisible());
    };
    // Stands for a policy made by hand: it has to survive the runs below, which replace the
    // "Setup" ones.
    policies.save({.name = u"Mine"_s, .provider = calendar});

    run(u"Get Started,Calendar,Next,Moderate,Back,Next,Next,Next,Enable Automation"_s);
    EXPECT_TRUE(settings.automationEnabled() && settings.automationCalendarEnabled());
    run(u"Get Started,Next,Custom,Next,Next,Enable Automation"_s); // whatever is turned on is already checked
    EXPECT_TRUE(settings.automationCalendarEnabled() && settings.automationEmailEnabled());
    EXPECT_THAT(
        summary(policies.search(u"Calendar"_s)),
        ElementsAre("Setup — Calendar Write confirm 20 6", "Setup — Calendar Read auto 10 1", "Mine confirm 50 0"));
    // Turning email off between runs must leave it unchecked in the next one. That run picks no
    // level, so a single confirm policy replaces the Read and Write pair.
    settings.automationEmailEnabled.set(false);
    run(u"Get Started,Next,Next,Next,Enable Automation"_s);
    EXPECT_FALSE(settings.automationEmailEnabled());
    EXPECT_THAT(summary(policies.search(u"Calendar"_s)),
                ElementsAre("Setup — Calendar confirm 50 9", "Mine confirm 50 0"));

    // Doesn't use run(), because the window has to stay open halfway through while it is minimized
    // and restored.
    wizard.showWindow();
    press(u"Get Started,Email,Back"_s);
    wizard.showMinimized();
    wizard.showNormal();
    press(u"Get Started,Next,Next,Next,Enable Automation"_s);
    EXPECT_TRUE(settings.automationEmailEnabled()) << "the choice outlasts a look at another window";

    settings.automationCalendarEnabled.set(false);
    wizard.showFor(calendar);
    press(u"Get Started,Next,Next,Next,Enable Automation"_s);
    EXPECT_TRUE(settings.automationCalendarEnabled()) << "what an order needs is chosen";
}
