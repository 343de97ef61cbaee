#include "actions/policy/PolicyEngine.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using enum ApprovalMode;

namespace {
ActionPolicy mailPolicy(ApprovalMode mode, int priority = 50)
{
    return {.provider = ActionProviderType::email,
            .allowedActions = {ActionType::send},
            .approvalMode = mode,
            .priority = priority};
}

ActionRequest mail(const ActionParameters& parameters = {}, ActionType action = ActionType::send)
{
    return {.provider = ActionProviderType::email, .actionType = action, .parameters = parameters};
}

bool covers(const ActionPolicy& policy, const ActionRequest& request, const QStringList& recipients = {})
{
    return PolicyEngine::evaluate(request, recipients, {policy}).policy.has_value();
}
} // namespace

TEST(PolicyEngineTest, UsesPriorityAndBlocksByDefault)
{
    ActionPolicy off = mailPolicy(block, -5);
    off.isActive = false;
    ActionPolicy foreign = mailPolicy(block, -5);
    foreign.provider = ActionProviderType::calendar;
    const ActionPolicy first = mailPolicy(confirm, 1);

    const auto decision =
        PolicyEngine::evaluate(mail(), {}, {mailPolicy(automatic, 10), off, foreign, first, mailPolicy(automatic, 1)});
    EXPECT_EQ(decision.policy, first);
    EXPECT_EQ(decision.approval, confirm);
    const auto none = PolicyEngine::evaluate(mail(), {}, {off, foreign});
    EXPECT_FALSE(none.policy);
    EXPECT_EQ(none.approval, block);
}

TEST(PolicyEngineTest, ExplainsWhyTheClosestPolicyDoesNotMatch)
{
    const QDateTime evening(QDate(2026, 12, 30), QTime(20, 0));
    ActionPolicy atWork = mailPolicy(confirm);
    atWork.scopeTimeWindow = TimeWindow{9, 17};
    ActionPolicy forTom = atWork;
    forTom.scopeContacts = {u"tom"_s};
    ActionPolicy reading = mailPolicy(automatic);
    reading.allowedActions = {ActionType::read};

    const auto miss = PolicyEngine::nearMiss(mail(), {u"ann@example.com"_s}, {reading, forTom, atWork}, evening);
    ASSERT_TRUE(miss);
    EXPECT_EQ(miss->policy, atWork);
    EXPECT_EQ(miss->obstacle, PolicyEngine::Obstacle::hours);
    const auto other = PolicyEngine::nearMiss(mail(), {u"ann@example.com"_s}, {forTom}, evening);
    EXPECT_EQ(other->obstacle, PolicyEngine::Obstacle::recipients) << "waiting until morning wouldn't help";
    EXPECT_FALSE(PolicyEngine::nearMiss(mail(), {}, {reading, mailPolicy(block)}, evening));
}

TEST(PolicyEngineTest, AppliesPoliciesToRelatedActions)
{
    using enum ActionType;
    const std::tuple<ActionType, ActionType, bool> cases[] = {
        {send, reply, true},  {remove, createRule, true}, {modify, createRule, true},
        {reply, send, false}, {send, draft, false},
    };
    for (const auto& [listed, asked, isCovered] : cases) {
        ActionPolicy policy = mailPolicy(automatic);
        policy.allowedActions = {listed};
        EXPECT_EQ(covers(policy, mail({}, asked)), isCovered) << qPrintable(rawValue(listed) + rawValue(asked));
    }
}

TEST(PolicyEngineTest, MatchesRecipientsStrictlyUnlessBlocking)
{
    const struct
    {
        QStringList recipients;
        bool isAllowed, isBlocked;
    } cases[] = {
        {{u"Bob@Example.com"_s, u"eve@mail.example.com"_s, u"anna@home.org"_s, u"carl.x@y.net"_s}, true, true},
        {{u"bob@example.com"_s, u"spy@evil.org"_s}, false, true},
        {{u"bob@notexample.com"_s}, false, true},
        {{u"bob@example．com"_s, u"eve@müller.de"_s}, true, true},
        {{u"joanna@home.org"_s}, false, true},
        {{u"anna@home.org.evil.org"_s}, false, true},
        {{u"bob@example.org"_s}, false, false},
        {{}, false, false},
    };
    for (const auto& [recipients, isAllowed, isBlocked] : cases) {
        SCOPED_TRACE(recipients.join(u' ').toStdString());
        ActionPolicy policy = mailPolicy(confirm);
        policy.scopeDomains = {u"example.com"_s, u"xn--mller-kva.de"_s};
        policy.scopeContacts = {u"anna@home.org"_s, u"carl"_s};
        const ActionRequest withDecoy = mail({{u"to"_s, u"bob@example.com"_s}});
        EXPECT_EQ(covers(policy, withDecoy, recipients), isAllowed);
        policy.approvalMode = block;
        EXPECT_EQ(covers(policy, withDecoy, recipients), isBlocked);
    }
}

TEST(PolicyEngineTest, LimitsToolsByServerAndName)
{
    const ActionPolicy policy{.provider = ActionProviderType::mcp,
                              .allowedActions = {ActionType::mcpTool},
                              .scopeDomains = {u"Weather"_s},
                              .scopeMCPTools = {u"forecast"_s}};
    const auto call = [](const QString& server, const QString& tool) {
        return ActionRequest{.provider = ActionProviderType::mcp,
                             .actionType = ActionType::mcpTool,
                             .parameters = {{u"mcpServerName"_s, server}, {u"mcpToolName"_s, tool}}};
    };
    EXPECT_TRUE(covers(policy, call(u"weather"_s, u"Forecast"_s)));
    EXPECT_FALSE(covers(policy, call(u"weather"_s, u"alerts"_s)));
    EXPECT_FALSE(covers(policy, call(u"myweather"_s, u"forecast"_s)));
}

TEST(PolicyEngineTest, AppliesPoliciesOnlyDuringTheirHours)
{
    const QDate friday(2025, 1, 17);
    const std::tuple<TimeWindow, QDate, int, bool> cases[] = {
        {{9, 17}, friday, 9, true},        {{9, 17}, friday, 17, false},
        {{22, 6}, friday, 23, true},       {{22, 6}, friday, 5, true},
        {{22, 6}, friday, 6, false},       {{8, 8}, friday, 8, false},
        {{0, 24, true}, friday, 23, true}, {{0, 24, true}, friday.addDays(1), 12, false},
    };
    for (const auto& [window, day, hour, holds] : cases) {
        ActionPolicy policy = mailPolicy(automatic);
        policy.scopeTimeWindow = window;
        EXPECT_EQ(PolicyEngine::evaluate(mail(), {}, {policy}, {day, QTime(hour, 30)}).approval == automatic, holds)
            << window.startHour << '-' << window.endHour << " at " << hour;
    }
}

TEST(PolicyEngineTest, NeverAllowsBlockedContent)
{
    const std::tuple<QString, QString, bool> cases[] = {
        {u"pass(word)?"_s, u"My PASSWORD"_s, true},        {u"body"_s, u"keys aren't searched"_s, false},
        {u"[secret"_s, u"a [secret text"_s, true},         {u"[secret"_s, u"a secret text"_s, false},
        {u"^(a|aa)+$"_s, QString(200, u'a') + u'!', true},
    };
    for (const auto& [pattern, text, isFound] : cases) {
        ActionPolicy policy = mailPolicy(automatic);
        policy.blockedContentPatterns = {pattern};
        EXPECT_EQ(covers(policy, mail({{u"body"_s, text}})), !isFound) << qPrintable(pattern);
        policy.approvalMode = block;
        EXPECT_TRUE(covers(policy, mail({{u"body"_s, text}}))) << qPrintable(pattern);
    }
}
