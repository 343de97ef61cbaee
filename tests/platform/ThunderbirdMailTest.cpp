/*
 * Reads email from a Thunderbird profile that the fixture builds in a temporary home. Thunderbird
 * keeps the emails in an mbox file and their list in an index beside it, in the Mork format. The
 * tests change one of the two files and check through Mail that the list follows the index and
 * that a text is given only if it belongs to the email. Others check the Mork reader alone, the
 * choice between Thunderbird and a Maildir, and how drafts are handed over.
 */
#include "actions/mail/EmailActionProvider.h"
#include "actions/Outcome.h"
#include "platform/linux/mail/Mork.h"
#include "platform/Mail.h"
#include "support/MailFolder.h"
#include "support/TemporaryHome.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using namespace testing;

namespace {
/// These files were written by Thunderbird. "Budget" was read, "Gone" was deleted, and "Sale" was delivered last.
const QByteArray mbox = readFile(u"tests/platform/thunderbird/INBOX"_s);
const QByteArray indexText = readFile(u"tests/platform/thunderbird/INBOX.msf"_s);

struct ThunderbirdMailTest : Test
{
    // Must stay the first member: members are initialized in this order, and the paths below are
    // built from the home folder that it sets up.
    const TemporaryHome home;
    const QString profile = QDir::home().filePath(u".thunderbird/x.default"_s);
    const QString inbox = profile + u"/ImapMail/x.example/INBOX"_s;

    ThunderbirdMailTest()
    {
        writeFile(QDir::home().filePath(u".thunderbird/installs.ini"_s), "[1A2B]\nDefault=x.default\nLocked=1\n");
        // "[ProfD]" stands for the profile's folder, so server1 leads to the inbox above. The
        // folder of account2 doesn't exist at first, and this must not disturb the list. The
        // address of id1 is the one expected in deliveredTo.
        writeFile(profile + u"/prefs.js"_s, R"(
user_pref("mail.accountmanager.accounts", "account2,account1");
user_pref("mail.account.account1.server", "server1");
user_pref("mail.account.account1.identities", "id1,id2");
user_pref("mail.account.account2.server", "server2");
user_pref("mail.identity.id1.useremail", "me@x.example");
user_pref("mail.server.server1.directory-rel", "[ProfD]ImapMail/x.example");
user_pref("mail.server.server2.directory-rel", "[ProfD]Mail/pop.example");
)");
        writeFile(inbox, mbox);
        writeFile(inbox + u".msf"_s, indexText);
    }

    // Static, so that lambdas without captures can call it where an exception is expected.
    static QList<MailMessage> list(const MailQuery& query = {.textLength = 100})
    {
        return await(Mail::inFolder({})->list(query, {}));
    }
    static QStringList subjects()
    {
        QStringList subjects;
        for (const MailMessage& mail : list())
            subjects << mail.subject;
        return subjects;
    }
};
} // namespace

TEST_F(ThunderbirdMailTest, ListsTheSameEmailsAsThunderbird)
{
    const QList<MailMessage> mails = list();
    ASSERT_EQ(subjects(), QStringList({u"Sale"_s, u"Re: 5 $ für (uns) \\o/"_s, u"Budget"_s}));
    EXPECT_EQ(mails[1].sender.text(), u"Jürgen Köln <jm@x.example>");
    EXPECT_EQ(mails[1].replyRecipients().first().text(), u"Carla <carla@x.example>");
    EXPECT_EQ(mails[1].deliveredTo, u"me@x.example");
    EXPECT_EQ(mails[1].thread, QStringList({u"one@x.example"_s, u"two@x.example"_s, u"mail3@x.example"_s}));
    EXPECT_EQ(mails[2].text, u"From page 3 on\nit is $5.");
    EXPECT_TRUE(mails[1].isUnread);
    EXPECT_FALSE(mails[2].isUnread);

    EXPECT_EQ(list({.sender = u"jürgen"_s}).size(), 1);
    // The start time is inclusive: the second email itself and the newer one are found.
    EXPECT_EQ(list({.since = mails[1].received, .limit = 5}).size(), 2);
    EXPECT_EQ(await(Mail::inFolder({})->current(mails[2]))->text, mails[2].text);
    // A repair gives the emails new numbers.
    writeFile(inbox + u".msf"_s, QByteArray(indexText).replace("[1(^88", "[7(^88").replace("(s=9)} 1 3", "(s=9)} 7 3"));
    EXPECT_EQ(await(Mail::inFolder({})->current(mails[2]))->text, mails[2].text);
    // Mork files grow by appended groups of changes. This one takes row 1, which is "Budget", out
    // of the table, so the email no longer exists although the mbox still contains it.
    writeFile(inbox + u".msf"_s, indexText + "@$${E{@\n{1:^80 {(k^96:c)(s=9)} -1 }\n@$$}E}@\n");
    EXPECT_FALSE(await(Mail::inFolder({})->current(mails[2])));
    EXPECT_EQ(readFile(inbox), mbox);
}

TEST_F(ThunderbirdMailTest, FindsNewEmailsBeforeTheyAreIndexed)
{
    writeFile(inbox + u".msf"_s, QByteArray(indexText).replace("(^BD^B8)", ""));
    EXPECT_EQ(list().first().text, u"Buy");
    // The mbox now stops before the newest email's sender. The sender can then only come from the
    // index, and the text must be empty instead of failing the whole list.
    writeFile(inbox, mbox.first(mbox.indexOf("From: news")));
    EXPECT_EQ(list().first().text, QString());
    EXPECT_EQ(list().first().sender.address, u"news@x.example");
    // Thunderbird has removed deleted emails from the mbox, but hasn't written the new positions to the index yet.
    writeFile(inbox, mbox.sliced(mbox.indexOf("From -", 1)));
    // The search from 1 skips the separator at the start, so the first email is cut off and all
    // later ones have moved forward. The text must still be found although the index has the old
    // positions.
    EXPECT_EQ(list()[1].text, u"Schöne Grüße");
    writeFile(inbox, QByteArray(mbox).replace("<mail3@", "<email3@")); // now there's another email at this position
    EXPECT_EQ(list()[1].text, QString());
}

TEST_F(ThunderbirdMailTest, RejectsIncompleteIndexes)
{
    // Returns -1 if the text can't be read or has no folder information, so that an incomplete
    // index differs from one without emails.
    const auto mailsIn = [](const QByteArray& text) {
        const std::optional<Mork> read = Mork::read(text);
        const bool isComplete = read && !read->rows("ns:msg:db:table:kind:dbfolderinfo").isEmpty();
        return isComplete ? read->rows("ns:msg:db:table:kind:msgs").size() : -1;
    };
    const qsizetype firstChange = indexText.indexOf("@$${B{@");
    const qsizetype secondChange = indexText.indexOf("@$${C{@");
    // Cuts the index at every length, as if it were read while being written. Up to the first
    // group there's no usable list, then there are 2 emails, and 3 once that group is complete. A
    // partly written group must change nothing: within the second one, the count stays at 3.
    for (qsizetype size = 0; size <= indexText.size(); ++size) {
        const qsizetype mails = mailsIn(indexText.first(size));
        if (size < firstChange - 2)
            ASSERT_EQ(mails, -1) << size;
        else if (size < secondChange - 2)
            ASSERT_EQ(mails, 2) << size;
        else
            ASSERT_EQ(mails, 3) << size;
    }
    // A crash has interrupted a change, and others have followed.
    const QByteArray start = indexText.first(secondChange - 9);
    // The first group has lost its end, so it's dropped, with the email it added, even though a
    // complete group follows.
    EXPECT_EQ(mailsIn(start + indexText.sliced(secondChange)), 2);
    EXPECT_EQ(mailsIn("<(//"), -1);
    // The results don't matter here. The reader only has to return for damaged text, without
    // crashing or hanging.
    for (qsizetype position = 0; position < indexText.size(); position += 11) {
        for (const char character : {'(', '{', '@', '^', '\\', '-'})
            mailsIn(QByteArray(indexText).replace(position, 1, &character, 1));
    }
}

TEST_F(ThunderbirdMailTest, ReportsUnusableIndexes)
{
    const auto refusal = [](const char* reason) { return ThrowsMessage<Error>(HasSubstr(reason)); };
    writeFile(inbox + u".msf"_s, indexText.first(2000));
    EXPECT_THAT([] { list(); }, refusal("is damaged"));
    writeFile(inbox + u".msf"_s, indexText);
    QFile file(inbox + u".msf"_s);
    ASSERT_TRUE(file.open(QIODevice::ReadWrite) &&
                file.setFileTime(QDateTime::currentDateTime().addDays(-1), QFileDevice::FileModificationTime));
    EXPECT_THAT([] { list(); }, refusal("is out of date"));
    ASSERT_TRUE(file.remove());
    EXPECT_THAT([] { list(); }, refusal("is missing"));

    // The other account is still listed. In its mbox, an email is already marked as deleted, but not in the index.
    QByteArray marked = mbox;
    // The 8 skips "Status: ". Four digits replace four, so the positions in the index stay right.
    marked.replace(marked.indexOf("Status: 0000") + 8, 4, "0009");
    writeFile(profile + u"/Mail/pop.example/Inbox"_s, marked);
    writeFile(profile + u"/Mail/pop.example/Inbox.msf"_s, indexText);
    // If one account can be read, the error of the other becomes an entry at the top instead of an
    // exception. The three emails after it include the marked one, since the index decides.
    EXPECT_THAT(subjects(),
                ElementsAre(Truly([](const QString& subject) { return subject.contains(u"is missing"); }), _, _, _));
    // The first entry is the error and not an email, so asking for its current state must report
    // the error again.
    EXPECT_THAT([] { await(Mail::inFolder({})->current(list().first())); }, refusal("is missing"));
}

TEST_F(ThunderbirdMailTest, PrefersAnActiveMaildir)
{
    const auto deliver = [](const QString& folder, int daysAgo) {
        // A Maildir file name starts with the time of delivery in seconds, and a day has 86,400.
        // Of the two ages used below, 60 days leave Thunderbird as the source, and 3 days make the
        // Maildir win.
        const qint64 second = QDateTime::currentSecsSinceEpoch() - daysAgo * 86400;
        QDir::home().mkpath(folder + u"/cur"_s);
        writeFile(QDir::home().filePath(u"%1/new/%2.M1P1.host"_s.arg(folder).arg(second)), "Subject: Own\n\n");
    };
    const auto source = [] { return await(Mail::inFolder({})->source()).name; };
    EXPECT_EQ(source(), u"Thunderbird");
    deliver(u"Maildir"_s, 60);
    EXPECT_EQ(source(), u"Thunderbird");
    const QList<MailMessage> mails = list();
    EXPECT_EQ(mails.size(), 3);
    // A folder that is named explicitly is read even if its last email is old.
    EXPECT_EQ(await(Mail::inFolder(u"~/Maildir"_s)->list({}, {})).value(0).subject, u"Own");
    deliver(u"Maildir"_s, 3);
    EXPECT_EQ(source(), QDir::home().filePath(u"Maildir"_s));
    EXPECT_EQ(subjects(), QStringList({u"Own"_s, u"Own"_s}));
    // The email is from the list that the user has seen.
    EXPECT_EQ(await(Mail::inFolder({})->current(mails[2]))->text, mails[2].text);
}

TEST_F(ThunderbirdMailTest, RefusesChangesBeforeAskingTheUser)
{
    EmailActionProvider provider(Mail::inFolder({}), home.filePath(u"rules.json"_s));
    NumberedLists lists;
    EXPECT_THAT(outcomeOf(provider, ActionType::read, {}, lists), HasSubstr("in Thunderbird as of"));
    for (const ActionType action : {ActionType::remove, ActionType::createRule}) {
        const ActionRequest request{.actionType = action,
                                    .parameters = {{u"from"_s, u"ann@lee.example"_s}, {u"ruleAction"_s, u"flag"_s}},
                                    .lists = lists};
        // resolve() itself must fail, since a later error would come after the user has been asked
        // to confirm.
        EXPECT_THAT([&] { await(provider.resolve(request, {})); },
                    ThrowsMessage<Error>(StartsWith("Quorin can read your email in Thunderbird but can't change it.")));
    }
}

TEST_F(ThunderbirdMailTest, FindsAccountsInASnap)
{
    const QString snap = QDir::home().filePath(u"snap/thunderbird/common"_s);
    QDir::home().mkpath(u"snap/thunderbird/common"_s);
    ASSERT_TRUE(QDir().rename(QDir::home().filePath(u".thunderbird"_s), snap + u"/.thunderbird"_s));
    ASSERT_TRUE(QFile::remove(snap + u"/.thunderbird/installs.ini"_s)); // a Snap doesn't write this file
    writeFile(snap + u"/.thunderbird/profiles.ini"_s, "[Profile0]\nIsRelative=1\nPath=x.default\nDefault=1\n");
    // A second profile without accounts lies in the usual place. It must not hide the one in the
    // Snap.
    writeFile(QDir::home().filePath(u".thunderbird/installs.ini"_s), "[1A2B]\nDefault=y.default\n");
    writeFile(QDir::home().filePath(u".thunderbird/y.default/prefs.js"_s), "");
    EXPECT_EQ(subjects().size(), 3);

    MailFolder programs;
    programs.setProgram("snap", R"(printf '%s ' "$@" >"${0%/*}/sent")");
    await(Mail::inFolder({})->draft({.text = u"Yes"_s}, {}));
    // The draft must lie in the Snap's own folder, because a Snap has a separate /tmp.
    EXPECT_THAT(programs.sent(), StartsWith("run thunderbird " + snap.toStdString() + "/Quorin-"));
}

TEST_F(ThunderbirdMailTest, DraftsRepliesWithThreadAndSender)
{
    MailFolder programs;
    // Stands in for Thunderbird and records the permissions of the draft, then its content. The
    // 600 expected below means that no other user can read it.
    programs.setProgram("thunderbird", R"(stat -c %a "$1" >"${0%/*}/sent"; cat "$1" >>"${0%/*}/sent")");
    const OutgoingMail reply{.to = {{.address = u"jm@x.example"_s}},
                             .from = u"me@x.example"_s,
                             .subject = u"Re: Hi"_s,
                             .text = u"Yes"_s,
                             .thread = {u"one@x.example"_s, u"mail3@x.example"_s}};
    await(Mail::inFolder({})->draft(reply, {}));
    EXPECT_THAT(programs.sent(), AllOf(StartsWith("600\nX-Unsent: 1\nFrom: me@x.example\nTo: jm@x.example\n"),
                                       HasSubstr("\nIn-Reply-To: <mail3@x.example>\n"), EndsWith("\n\nYes\n")));
    EXPECT_EQ(programs.opened(), "");
    // If the program fails, the draft goes out as a mailto link instead.
    programs.setProgram("thunderbird", "exit 1");
    await(Mail::inFolder({})->draft(reply, {}));
    EXPECT_THAT(programs.opened(), StartsWith("mailto:jm@x.example?"));
}
