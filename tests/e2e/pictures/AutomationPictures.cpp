/*
 * Takes pictures of the automation windows: the policies, a request for approval, and the triage
 * of an inbox. Where a test needs mail or replies from the model, it sets them before
 * startWithPolicies() launches the program. It then waits until the wanted text is visible, and
 * saves the picture.
 */
#include "e2e/pictures/Pictures.h"

class AutomationPictures : public Pictures
{
protected:
    // Leaves the Policy Manager open and active, with a template applied. A failed assertion only
    // ends this function, so callers wrap it in ASSERT_NO_FATAL_FAILURE.
    void startWithPolicies()
    {
        start({{u"automationEnabled"_s, true},
               {u"automationEmailEnabled"_s, true},
               {u"automationCalendarEnabled"_s, true},
               {u"mailFolder"_s, mail.inbox()}});
        ASSERT_TRUE(user.openSettings(u"Automation"_s));
        ASSERT_TRUE(user.click(u"Manage Policies"_s));
        // The keys pressed below go to the active window, so it has to be this one.
        ASSERT_TRUE(becomesActive(u"Policy Manager"_s));
        ASSERT_TRUE(user.click(u"Templates"_s));
        press(u"Down Return"_s); // Qt doesn't list a menu's items for screen readers
        ASSERT_TRUE(user.sees(u"Conservative"_s));
    }
};

TEST_F(AutomationPictures, Policies)
{
    ASSERT_NO_FATAL_FAILURE(startWithPolicies());
    Picture().add(u"Policy Manager"_s).save(u"policies"_s);
}

TEST_F(AutomationPictures, Approval)
{
    // The first string is a part of the command typed below. arg() fills in both `%1` with
    // tomorrow's date, so the picture fits the command on any day.
    replies = {{"Anna tomorrow", uR"({"provider": "calendar", "actionType": "create", "parameters":
        {"title": "Call with Anna", "startDate": "%1T10:00:00", "endDate": "%1T10:30:00"}})"_s.arg(
                                     QDate::currentDate().addDays(1).toString(Qt::ISODate))}};
    ASSERT_NO_FATAL_FAILURE(startWithPolicies());
    // Closes the Policy Manager, which startWithPolicies() has left active.
    press(u"alt+F4"_s);
    ASSERT_NO_FATAL_FAILURE(typeCommand(u"Schedule a call with Anna tomorrow at ten"_s));
    ASSERT_TRUE(user.sees(u"Approve"_s));
    Picture().add(u"Approve Action"_s).save(u"approval"_s);
}

TEST_F(AutomationPictures, Triage)
{
    mail.deliver("Ben Okafor <ben@example.com>", "Lunch on Friday?", "Do you have time for lunch on Friday?");
    mail.deliver("Anna Lindgren <anna@example.com>", "Photos from the trip", "Could you send me your photos?");
    mail.deliver("Harbor Books <news@example.com>", "20% off all travel guides", "Only this week.");
    mail.deliver("Springfield Library <library@example.com>", "Your books are due", "Please return them by Monday.");
    // The numbers count from the newest email, so they run against the order of delivery: 1 is the
    // library's, 4 is Ben's.
    replies = {{"unread emails", uR"([
        {"number": 1, "group": "fyi", "summary": "Your books are due on Monday.", "reply": ""},
        {"number": 2, "group": "marketing", "summary": "Travel guides are 20% off.", "reply": ""},
        {"number": 3, "group": "reply", "summary": "Anna would like to have your photos from the trip.",
         "reply": "Hi Anna,\n\nOf course! I'll send them to you tonight."},
        {"number": 4, "group": "reply", "summary": "Ben asks if you have time for lunch on Friday.",
         "reply": "Hi Ben,\n\nI'd love to. Does noon work for you?"}])"_s}};
    ASSERT_NO_FATAL_FAILURE(startWithPolicies());
    press(u"alt+F4"_s);
    ASSERT_NO_FATAL_FAILURE(typeCommand(u"triage my inbox"_s));
    // With this template, the triage doesn't start until the user approves it.
    ASSERT_TRUE(user.click(u"Approve"_s));
    // Two of the four replies are in this group: Anna's and Ben's.
    ASSERT_TRUE(user.click(u"Needs Reply (2)"_s));
    ASSERT_TRUE(user.sees(u"lunch on Friday"_s));
    Picture().add(u"Inbox Triage"_s).save(u"triage"_s);
}
