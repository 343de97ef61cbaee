#include "workflows/scheduler/AutomationTrigger.h"

#include "base/Json.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(AutomationTriggerTest, HandlesDaylightSavingTime)
{
    const std::tuple<TimeSchedule, const char*, const char*> cases[] = {
        {{9, 0}, "2031-01-15T08:59:00+01:00", "2031-01-15T09:00:00+01:00"},
        {{9, 0}, "2031-01-15T09:00:00+01:00", "2031-01-16T09:00:00+01:00"},
        {{9, 0, {2, 6}}, "2031-01-15T08:00:00+01:00", "2031-01-17T09:00:00+01:00"}, // Wednesday to Friday
        {{9, 0, {4}}, "2031-01-15T09:00:00+01:00", "2031-01-22T09:00:00+01:00"},
        {{0, 30, {1}}, "2031-01-18T23:10:00Z", "2031-01-19T00:30:00+01:00"},
        {{2, 30}, "2031-03-30T00:00:00+01:00", "2031-03-30T03:00:00+02:00"},
        {{9, 0}, "2031-03-30T00:00:00+01:00", "2031-03-30T09:00:00+02:00"},
        {{2, 30}, "2031-10-26T00:00:00+02:00", "2031-10-26T02:30:00+02:00"},
        {{2, 30}, "2031-10-26T02:30:00+02:00", "2031-10-27T02:30:00+01:00"},
        {{9, 0, {0, 8}}, "2031-01-15T08:00:00Z", ""},
        {{24, 0}, "2031-01-15T08:00:00Z", ""},
    };
    const QTimeZone berlin("Europe/Berlin");
    for (const auto& [schedule, now, expected] : cases) {
        const auto next = schedule.nextFireDate(QDateTime::fromString(QLatin1String(now), Qt::ISODate), berlin);
        EXPECT_EQ(next ? next->toTimeZone(berlin).toString(Qt::ISODate).toStdString() : "", expected) << now;
    }
}

TEST(AutomationTriggerTest, ReadsAndWritesEveryTriggerType)
{
    const std::pair<const char*, std::optional<TriggerType>> cases[] = {
        {R"({"time": {"_0": {"hour": 9, "minute": 5, "daysOfWeek": [2], "repeatInterval": "weekly"}}})",
         TimeSchedule{9, 5, {2}, RepeatInterval::weekly}},
        {R"({"time": {"_0": {"hour": 9, "minute": 5, "daysOfWeek": []}}})", TimeSchedule{9, 5}},
        {R"({"event": {"_0": {"newEmail": {}}}})", EventTrigger(NewEmail())},
        {R"({"event": {"_0": {"newEmail": {"fromDomain": "a.org"}}}})", EventTrigger(NewEmail{u"a.org"_s})},
        {R"({"event": {"_0": {"calendarReminder": {"minutesBefore": 7}}}})", EventTrigger(CalendarReminder{7})},
        {R"({"event": {"_0": {"appLaunch": {}}}})", EventTrigger(AppLaunch())},
        {R"({"time": {"_0": {"hour": 9, "minute": 5, "daysOfWeek": [], "repeatInterval": "often"}}})", {}},
        {R"({"event": {"_0": {"calendarReminder": {}}}})", {}},
        {R"({"event": {"_0": {"appLaunch": {}, "newEmail": {}}}})", {}},
        {R"({"other": {}})", {}},
    };
    for (const auto& [text, type] : cases) {
        QJsonObject json = AutomationTrigger::calendarPrep().toJson();
        json.insert(u"triggerType", Json::parseObject(text));
        if (!type) {
            EXPECT_THROW(AutomationTrigger::fromJson(json), JsonError) << text;
            continue;
        }
        const AutomationTrigger trigger = AutomationTrigger::fromJson(json);
        EXPECT_TRUE(trigger.triggerType == type && trigger.toJson() == json) << text;
    }
}

TEST(AutomationTriggerTest, ReportsAMissingAction)
{
    QJsonObject json = AutomationTrigger::calendarPrep().toJson();
    json.remove(u"actionTemplate");
    try {
        AutomationTrigger::fromJson(json);
        FAIL();
    } catch (const JsonError& error) {
        EXPECT_TRUE(error.message().contains(u"actionTemplate")) << error.message().toStdString();
    }
}
