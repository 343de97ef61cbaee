/*
 * Delivers raw emails to a temporary mail folder and checks what Mail reads back from its inbox.
 * The first test surrounds the same sender, subject and text with headers so long that a parser
 * which recurses or copies them onto the stack would overflow it. The second filters by sender and
 * date, using headers that spell the same name in several ways. Both deliver first and then list
 * the folder once.
 */
#include "platform/Mail.h"

#include "support/Await.h"
#include "support/MailFolder.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(MailTest, ReadsEmailsDespiteHugeHeaders)
{
    MailFolder folder;
    // Builds a header of about the given size from lines of 500 pieces. "a:" with 100'000 gives
    // 100'000 / (500 * 2) = 100 lines of 1000 characters. The final x keeps the last folded line
    // from being blank.
    const auto folded = [](const QByteArray& piece, qsizetype size) {
        return "Cc: " + (piece.repeated(500) + "\n ").repeated(size / (500 * piece.size())) + "x\n";
    };
    const QByteArray head = "From: Ann <ann@example.com>\r\nSubject: Hello\r\n";
    const QByteArray body = "\r\nText of the mail\r\n";
    const QByteArray manyPeople = "To: " + QByteArray("Bob <bob@example.com>,\n ").repeated(1000) + "eve@example.com\n";
    const QByteArray attached = "Content-Type: multipart/mixed; boundary=b\n\n--b\n" + body +
                                "--b\nContent-Type: message/rfc822\n\n" + folded("a:", 100'000) + "\n\n--b--\n";
    // A normal stack is larger, but with sanitizers, it takes a minute to read an email that fills it.
    constexpr int stackSize = 5 << 20;
    workers().setStackSize(stackSize);
    const QByteArray huge(stackSize, 'x');
    const QByteArray hugeNames =
        "Content-Type: multipart/mixed; boundary=b\n\n--b\nContent-Type: text/plain; charset=utf-8; name*=" + huge +
        "''x\n" + body + "--b\nContent-Type: text/plain; charset=" + huge + "\n\n--b--\n";
    const QByteArray mails[] = {
        folded("a:", 100'000) + head + body,
        head + folded("\"a\",", 400'000) + body,
        head + folded("\"a\",", 30'000).repeated(100) + body,
        head + attached,
        head + manyPeople + body,
        head + hugeNames,
        head + "Subject: =?" + huge + "?q?x?=\n" + body,
    };
    for (const QByteArray& mail : mails)
        folder.deliver(mail);

    // The text is shorter than the limit of 100 characters, so it must arrive uncut.
    const QList<MailMessage> found = await(Mail::inFolder(folder.inbox())->list({.textLength = 100}, {}));
    ASSERT_EQ(found.size(), std::size(mails));
    for (const MailMessage& mail : found) {
        EXPECT_EQ(mail.sender.text(), u"Ann <ann@example.com>");
        EXPECT_EQ(mail.subject, u"Hello");
        EXPECT_EQ(mail.text, u"Text of the mail");
    }
    EXPECT_THROW(Mail::parseAddresses(u"a:"_s.repeated(50'000)), Error);
}

TEST(MailTest, FindsRecentEmailsFromASender)
{
    MailFolder folder;
    const QDateTime now = QDateTime::currentDateTimeUtc();
    const auto receivedOn = [](const QDateTime& date) {
        return "Received: from a by b;\n " + date.toString(Qt::RFC2822Date).toLatin1() + '\n';
    };
    // Mail servers put their own Received header on top, so the first one tells when the email
    // arrived.
    const QByteArray trace = receivedOn(now) + receivedOn(now.addDays(-90)); // the sender's server has a wrong clock
    for (const QByteArray& mail : {
             // The second name is encoded, with =41 for A, and the third contains a raw Latin-1
             // byte. Joanna contains "anna" only inside a word, and her other mentions of Anna are
             // in the recipient and the text, so that email must not match.
             trace + "From: Anna <a@example.com>\nSubject: 1\n\n",
             trace + "from:\n =?UTF-8?Q?=41nna?=\n <a@example.com>\nsubject: 2\n\n",
             trace + "Subject: 3\r\nFrom: J\xF6rg\r\n\tAnna <a@example.com>\r\n\r\n",
             trace + "From: Joanna <j@example.com>\nTo: Anna <a@example.com>\nSubject: Joanna\n\nFrom: Anna\n",
             receivedOn(now.addDays(-40)) + "From: Anna <a@example.com>\nSubject: old\n\n",
         })
        folder.deliver(mail);
    QStringList subjects;
    for (const MailMessage& mail :
         await(Mail::inFolder(folder.inbox())->list({.sender = u"anna"_s, .since = now.addDays(-30)}, {})))
        subjects << mail.subject;
    // The three matches have equal dates and come in the reverse order of their delivery.
    EXPECT_EQ(subjects, (QStringList{u"3"_s, u"2"_s, u"1"_s}));
}
