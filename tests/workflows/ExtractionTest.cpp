#include "workflows/extraction/AIContentExtractor.h"
#include "workflows/extraction/MeetingTime.h"
#include "workflows/Office.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;

namespace {
struct ExtractionTest : testing::Test, Office
{
    static void SetUpTestSuite()
    {
        qputenv("TZ", "Europe/Berlin");
        tzset();
    }

    /// The meeting's time in the text, with a question mark if the user has to enter it.
    static std::string timeIn(const QString& text)
    {
        const MeetingTime time = MeetingTime::read(MeetingTime::find(text), QDate(2030, 6, 1).startOfDay());
        return time.start.toLocalTime().toString(u"yyyy-MM-dd HH:mm").toStdString() + (time.isCertain ? "" : "?");
    }
};
} // namespace

TEST_F(ExtractionTest, ParsesRealInvitationsWithoutAModel)
{
    const struct
    {
        const char *file, *time, *link, *sender;
    } cases[] = {
        {"zoom", "2031-01-15 15:00", "https://us02web.zoom.us/j/81234567890?pwd=aB3dE5fG7hJ9.1", "ann@example.com"},
        {"zoom-html", "2031-01-15 10:00?", "https://acme.zoom.us/j/99887766?pwd=Zz9", "no-reply@zoom.us"},
        {"google", "2031-01-15 11:30", "https://meet.google.com/abc-defg-hij", "ben@example.org"},
        {"teams", "2031-01-15 09:00",
         "https://teams.microsoft.com/l/meetup-join/19%3ameeting_NjQ%40thread.v2/0?context=%7b%22Tid%22%3a%2272f%22%7d",
         "cem@example.net"},
        {"teams-html", "2031-01-15 14:00",
         "https://teams.microsoft.com/l/meetup-join/19%3ameeting_ZmY%40thread.v2/0?a=1&b=2", "dee@example.net"},
        {"mention", "?", "", "eve@example.com"},
    };
    for (const auto& [file, time, link, sender] : cases) {
        SCOPED_TRACE(file);
        mail.deliver(readFile(u"tests/workflows/mails/%1.eml"_s.arg(QLatin1String(file))));
        const MailMessage read =
            await(Mail::inFolder(mail.inbox())->list({.limit = 1, .textLength = 5000}, {})).first();
        const ExtractedFields found = AIContentExtractor::regexExtract(
            u"Subject: %1\nFrom: %2\nBody:\n%3"_s.arg(read.subject, read.sender.text(), read.text));
        EXPECT_EQ(timeIn(found[u"dateTime"_s]), time);
        EXPECT_EQ(found[u"meetingLink"_s].toStdString(), link);
        EXPECT_EQ(found[u"sender"_s].toStdString(), sender);
        EXPECT_EQ(found[u"title"_s], QString(read.subject).remove(u"Re: "_s));
    }
}

TEST_F(ExtractionTest, ReadsTimesAndFlagsUncertainOnes)
{
    const std::pair<const char*, const char*> cases[] = {
        {"2031-01-15T15:00", "2031-01-15 15:00"},
        {"at 2031-01-15T15:00:00.000Z.", "2031-01-15 16:00"},
        {"January 15 at 3 PM in room 4", "2031-01-15 15:00"},
        {"June 1st at 12 a.m.", "2030-06-01 00:00"},
        {"February 29 at 12:15 pm", "2032-02-29 12:15"},
        {"As said on May 3: room 12 July 4, 2030 at 3:00 PM", "2030-07-04 15:00"},
        {"Jul 4, 2030 ⋅ 3:30 – 4:30pm", "2030-07-04 15:30"},
        {"Jul 4 from 11 to 1pm", "2030-07-04 11:00"},
        {"15 January 2025", "2025-01-15 09:00?"},
        {"July 4 at 3:30", "2030-07-04 09:00?"},
        {"July 4 at 3 PM EST", "2030-07-04 15:00?"},
        {"July 4 at 3 PM Osaka, Sapporo, Tokyo", "2030-07-04 15:00?"},
        {"July 4 at 3 PM Room 4 (second floor)", "2030-07-04 15:00"},
        {"February 30 at 3 PM", "?"},
        {"tomorrow at 3 PM", "?"},
        {"May 3, 2030 at 3 PM", "2030-05-03 15:00?"},
        {"Next week?\n\nOn Mon, Dec 21, 2030 at 9:12 AM Ann Lee\n<ann@example.com> wrote:\n> July 4 at 3 PM", "?"},
        {"Am 21. September 2030 um 09:12 schrieb Ann:\n", "?"},
        {"Next week?\n\n*From:* Ann Lee\n*Sent:* Monday, December 21, 2030 9:12 AM\n*To:* Ben", "?"},
        {"---- Forwarded ----\nSubject: Call\nDate: July 1, 2030 09:12\nFrom: Ann\n\nJuly 4, 10:00",
         "2030-07-04 10:00"},
        {"Date: July 4, 2030 11:00\nFrom: 11 AM\nTo: 12 AM", "2030-07-04 11:00"},
    };
    for (const auto& [text, time] : cases)
        EXPECT_EQ(timeIn(QString::fromUtf8(text)), time) << text;
}

TEST_F(ExtractionTest, IgnoresInvalidFieldsInReplies)
{
    const std::pair<QString, std::optional<ExtractedFields>> cases[] = {
        {uR"({"isMeeting": false, "title": "30% off"})"_s, std::nullopt},
        {uR"(Here: {"title": "A", "dateTime": "2031-01-15T15:00:00"} Done.)"_s,
         ExtractedFields{{u"title"_s, u"A"_s}, {u"dateTime"_s, u"2031-01-15T15:00:00"_s}}},
        {uR"({"dateTime": "2031-01-15T15:00", "endDate": "2031-01-15T17:00", "isMeeting": true,})"_s,
         ExtractedFields{{u"dateTime"_s, u"2031-01-15T15:00"_s}, {u"endDate"_s, u"2031-01-15T17:00"_s}}},
        {uR"({"dateTime": "2031-01-15T15:00", "endDate": "17:00"})"_s,
         ExtractedFields{{u"dateTime"_s, u"2031-01-15T15:00"_s}}},
        {uR"({"meetingLink": "<https://x.zoom.us/j/1?pwd=x>."})"_s,
         ExtractedFields{{u"meetingLink"_s, u"https://x.zoom.us/j/1?pwd=x"_s}}},
        {uR"({"attendees": ["a@b.de"], "title": "", "dateTime": "2031-01-15", "meetingLink": "zoom.us", "link": "x"})"_s,
         ExtractedFields()},
        {uR"({"title": "A"} {"title": "B"})"_s, ExtractedFields()},
        {uR"(} {"title": "A", "no)"_s, ExtractedFields()},
    };
    for (const auto& [reply, fields] : cases)
        EXPECT_EQ(AIContentExtractor::parseJSONResponse(reply), fields) << reply.toStdString();
}

TEST_F(ExtractionTest, FillsMissingFieldsWithPatternMatches)
{
    const QString text = u"Subject: \nFrom: Ann\nBody:\nJoin (https://zoom.us/j/1?pwd=x)."_s;
    ExtractedFields expected{{u"sender"_s, u"Ann Lee"_s}, {u"meetingLink"_s, u"https://zoom.us/j/1?pwd=x"_s}};
    modelAnswers(uR"({"sender": "Ann Lee"})"_s);
    EXPECT_EQ(await(AIContentExtractor::extract(text, 1h)), expected);
    EXPECT_TRUE(prompts().value(0).endsWith(u"just the JSON object.\n\nEmail:\n"_s + text));

    HttpServer silent;
    silent.on("/api/generate");
    useModel(silent);
    expected[u"sender"_s] = u"Ann"_s;
    EXPECT_EQ(await(AIContentExtractor::extract(text, 20ms)), expected);
}

TEST_F(ExtractionTest, FlagsLostTimeZones)
{
    const std::pair<QString, const char*> cases[] = {{u"2031-01-15T15:00:00"_s, "2031-01-15 15:00?"},
                                                     {u"2031-01-15T15:00:00-05:00"_s, "2031-01-15 21:00"}};
    for (const auto& [reply, time] : cases) {
        modelAnswers(uR"({"dateTime": "%1"})"_s.arg(reply));
        const auto found = await(AIContentExtractor::extract(u"Jan 15, 2031 03:00 PM Eastern Time"_s, 1h)).value();
        EXPECT_EQ(timeIn(found[u"dateTime"_s]), time);
    }
}
