#include "actions/mail/EmailActionProvider.h"

#include "actions/OpenQuestion.h"
#include "actions/Outcome.h"
#include "platform/linux/mail/Sendmail.h"
#include "support/MailFolder.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;
using namespace testing;
using Do = ActionType;

namespace {
// The order of the members matters: the rules path and the provider are initialized from the
// folder, so it has to be declared before them, and it is destroyed after them.
struct EmailActionProviderTest : Test
{
    MailFolder folder;
    const QString rules = folder.path(u"rules.json"_s);
    EmailActionProvider provider{Mail::inFolder(folder.inbox()), rules};
    // Shared by every run and resolve call of one test. A read fills it, and a later messageIndex
    // refers to this numbering, not to the current state of the inbox.
    NumberedLists lists;

    // Carries out an action and returns its outcome as text. Failures come back as text starting
    // with "failed: ", so that tests can compare them like any other outcome.
    std::string run(Do action, const ActionParameters& parameters = {})
    {
        return outcomeOf(provider, action, parameters, lists);
    }
    // Prepares an action without executing it, so tests can check what the user would be shown or
    // asked. Unlike run, it lets exceptions such as OpenQuestion through to the caller.
    ActionTarget resolve(Do action, const ActionParameters& parameters)
    {
        return await(provider.resolve({.actionType = action, .parameters = parameters, .lists = lists}, {}));
    }
    // Returns the path of the delivered file, which tests need if they rename or remove it later.
    QString deliverSample(const char* name)
    {
        return folder.deliver(readFile(u"tests/actions/mails/"_s + QLatin1String(name)));
    }
    // Directories aren't counted, and a missing directory gives an empty list, so a size of 0
    // doesn't prove that the mailbox exists.
    QStringList filesIn(const QString& path) const { return QDir(folder.path(path)).entryList(QDir::Files); }
};
} // namespace

TEST_F(EmailActionProviderTest, ListsEmailsWithoutMarkingThemRead)
{
    EXPECT_EQ(run(Do::read), "No emails found in your inbox.");
    // The length has to be given because the data starts with a zero byte, at which a plain string
    // literal would end. This file has no headers at all and is the oldest one, so it becomes
    // number 5, with an empty subject and sender.
    folder.deliver(QByteArray("\0\1 no mail", 10));
    // The list starts with the newest email, so the order is reversed: latin1.eml, delivered last,
    // becomes number 1, and broken.eml becomes number 4.
    for (const char* name : {"broken.eml", "html.eml", "nested.eml", "latin1.eml"})
        deliverSample(name);

    const QString list = QString::fromStdString(run(Do::read));
    EXPECT_THAT(list.toStdString(), ContainsRegex("Date: [^\n]*2024"));
    // The dot doesn't match line breaks, so each date is cut up to the end of its own line. This
    // keeps the comparison independent of how dates are formatted.
    EXPECT_EQ(QString(list).replace(QRegularExpression(u"Date: .+"_s), u"Date"_s).toStdString(),
              "**Your Recent Emails:**\n\n"
              "**1.** Grüße aus Köln\n   From: Jürgen Müller <jm@example.de>\n   Date\n"
              "   Preview: Schöne Grüße --- **7.** Jürgen\n\n"
              "**2.** Re: Report\n   From: Lee, Ann <ann@example.com>\n   Date\n"
              "   Preview: The report – as promised.\n\n"
              "**3.** Invitation\n   From: news@shop.example\n   Date\n"
              "   Preview: Café 1 < 2 Join https://meet.example/j/1?a=1&b=2\n\n"
              "**4.** Odd\n   From: odd@example.org\n   Date\n   Preview: Still légible, and cut\n\n"
              "**5.** \n   From: \n   Date\n");
    // In a Maildir, unread emails stay in "new". All five files must still be there, which shows
    // that listing changed nothing.
    EXPECT_EQ(filesIn(u"INBOX/new"_s).size(), 5);
    EXPECT_TRUE(lists.mails->first().isUnread);
    // Number 5 is the file without headers, so there is no sender to reply to.
    EXPECT_EQ(run(Do::reply, {{u"messageIndex"_s, u"5"_s}}), "failed: Missing recipient");

    // Searching for a sender covers 30 days unless told otherwise, and the sample is older than
    // that. The next line finds it with a number of days that doesn't fit into 32 bits, so the
    // value must neither overflow nor be rejected. The capital Ü also has to match the small one.
    EXPECT_EQ(run(Do::read, {{u"sender"_s, u"JÜRGEN"_s}}), "No emails found from JÜRGEN in the last 30 days.");
    EXPECT_THAT(run(Do::read, {{u"sender"_s, u"JÜRGEN"_s}, {u"days"_s, u"99999999999"_s}}), HasSubstr("**1.** Grüße"));
    EXPECT_THAT(run(Do::read, {{u"limit"_s, u"2"_s}}), AllOf(HasSubstr("**2.**"), Not(HasSubstr("**3.**"))));
    // A negative limit counts as no limit given, rather than as zero emails or as all of them.
    EXPECT_EQ(run(Do::read, {{u"limit"_s, u"-1"_s}}), run(Do::read));
}

TEST_F(EmailActionProviderTest, ReadsLatin1AsWindows1252)
{
    // In real ISO-8859-1, the bytes 93, 94 and 80 are invisible control characters. Windows-1252
    // has curly quotes and the euro sign there, which is what emails labelled like this usually
    // mean and what the preview has to show.
    folder.deliver("Content-Type: text/plain; charset=ISO-8859-1\n\n\x93Gr\xfcn\x94: 5 \x80\n");
    EXPECT_THAT(run(Do::read), EndsWith("Preview: “Grün”: 5 €\n"));
}

TEST_F(EmailActionProviderTest, ReadsOnlyPartOfHugeEmails)
{
    // Growing the file to 200 MiB appends zero bytes after the 3000 letters and the line break.
    // Reading it completely would be slow and take much memory, while the text that matters is at
    // the start.
    QFile::resize(folder.deliver("a@x.org", "Huge", QByteArray(3000, 'a') + '\n'), 200 << 20);
    EXPECT_THAT(run(Do::read), EndsWith("Preview: " + std::string(500, 'a') + '\n'));
    // The three uses have different limits: the preview shows 500 letters, the full text has all
    // 3000 without the zero bytes, and the quotation in a draft is cut after 2000 and ends with
    // dots.
    EXPECT_EQ(await(provider.loadFull(lists.mails->first())).text.size(), 3000);
    run(Do::draft, {{u"replyToIndex"_s, u"1"_s}});
    EXPECT_THAT(folder.opened(), EndsWith("%0A" + std::string(2000, 'a') + "..."));
}

TEST_F(EmailActionProviderTest, ListsEmailsDespiteAnUnreadableFile)
{
    folder.deliver("ann@x.org", "Older");
    const QString file = folder.deliver("bob@x.org", "Newer");
    // Removing has to come first, as a link can't be created where a file exists. The assertion
    // stops the test if either step fails, since the rest would then prove nothing.
    ASSERT_TRUE(QFile::remove(file) && QFile::link(file, file)); // not even root can open a link to itself
    const std::string name = QFileInfo(file).fileName().toStdString();

    // The unreadable file is the newer one, so it keeps number 1 and is shown by its file name.
    // The readable email is still listed as number 2.
    EXPECT_THAT(run(Do::read), AllOf(HasSubstr(name), HasSubstr("**2.** Older")));
    EXPECT_THAT(run(Do::reply, {{u"messageIndex"_s, u"1"_s}}), StartsWith("failed: "));
    // A search for this sender can't tell whether the unreadable file would match, so it fails and
    // names the file instead of claiming that there is no such email. Deleting an email that can
    // be read still works.
    EXPECT_THAT(run(Do::read, {{u"sender"_s, u"bob"_s}}), AllOf(StartsWith("failed: "), HasSubstr(name)));
    EXPECT_THAT(run(Do::remove, {{u"from"_s, u"ann"_s}}), StartsWith("Deleted 1 "));
}

TEST_F(EmailActionProviderTest, DecodesHeadersWithTheBodysCharset)
{
    // The header bytes are raw, without the usual encoding marks, so only the charset of the body
    // tells how to read them. The last Korean character has bytes outside the original standard
    // and exists only in the Windows extension of that charset, which therefore has to be used for
    // this label.
    const std::pair<const char*, QByteArray> mails[] = {{"windows-1251", "\xCF\xF0\xE8\xE2\xE5\xF2"},
                                                        {"ks_c_5601-1987", "\xC7\xD1\xB1\xDB \x8C\x63"},
                                                        {"utf-8", "Grüße"}};
    for (const auto& [charset, text] : mails)
        folder.deliver("From: " + text + " <a@example.com>\nSubject: Re: " + text +
                       "\nContent-Type: text/plain; charset=" + charset + "\n\n" + text + '\n');
    // A lone byte E9 isn't valid UTF-8, yet it must appear as é, as in Latin-1, instead of a
    // replacement character.
    folder.deliver("b@example.com", "Caf\xE9");
    const std::string list = run(Do::read);
    EXPECT_THAT(list, HasSubstr("Café"));
    for (const std::string text : {"Привет", "한글 똠", "Grüße"})
        EXPECT_THAT(list, AllOf(HasSubstr("Re: " + text + "\n   From: " + text), HasSubstr("Preview: " + text)));
}

TEST_F(EmailActionProviderTest, RepliesToTheListedEmail)
{
    const QString file = deliverSample("latin1.eml");
    folder.deliver("bob@x.org", "Other");
    // The sender filter makes the sample number 1 although another email is newer. The 36500 days,
    // about a century, keep its age from excluding it.
    run(Do::read, {{u"sender"_s, u"jm@"_s}, {u"days"_s, u"36500"_s}});
    folder.deliver("Eve <eve@x.org>", "Newer");
    // Moving the file from "new" to "cur" and adding the S flag is what a mail program does when
    // the user opens the email. Number 1 has to follow the file to its new name and must not
    // switch to the email that arrived meanwhile.
    const QString renamed = folder.inbox() + u"/cur/"_s + QFileInfo(file).fileName() + u":2,"_s;
    moveFile(file, renamed + u'S');

    // A reply goes to the sender of the listed email, so the "to" given here has no effect. The
    // empty body makes way for the text in "message".
    const ActionParameters first{
        {u"messageIndex"_s, u"1"_s}, {u"to"_s, u"x@x.org"_s}, {u"body"_s, {}}, {u"message"_s, u"Yes"_s}};
    EXPECT_THAT(resolve(Do::reply, first).recipients, ElementsAre(u"jm@example.de"_s));
    EXPECT_EQ(run(Do::reply, first), "Reply sent.\nTO: Jürgen Müller <jm@example.de>\nSUBJECT: Re: Grüße aus Köln");
    EXPECT_THAT(folder.sent(),
                AllOf(HasSubstr("<jm@example.de>\n"), HasSubstr("In-Reply-To: <two@example.de>\n"),
                      HasSubstr("References: <one@example.de> <two@example.de>\n"), EndsWith("\n\nYes\n")));

    // Replying has added the R flag, in front of S because Maildir flags are sorted. The assertion
    // checks that name by removing the file; afterwards, the same number must lead to an error
    // instead of a reply to some other email.
    ASSERT_TRUE(QFile::remove(renamed + u"RS"_s));
    EXPECT_THAT(run(Do::reply, first), HasSubstr("moved or deleted"));
}

TEST_F(EmailActionProviderTest, AsksWhichEmailTheUserMeans)
{
    folder.deliver("dentist@x.org", "Your crown");
    // Returns the request that an open question carries for listing emails first, or nothing if
    // the action resolved without a question or the question has no such request. Both returns
    // need the same type, as the lambda's return type is deduced from them.
    const auto listFor = [this](const ActionParameters& parameters) {
        try {
            resolve(Do::reply, parameters);
        } catch (const OpenQuestion& question) {
            return question.list();
        }
        return std::optional<ActionRequest>();
    };
    // Number 1 means nothing before emails were listed, so the question comes with a list. After
    // the read it is clear, while a reply without any number still raises the question.
    EXPECT_TRUE(listFor({{u"messageIndex"_s, u"1"_s}}));
    run(Do::read);
    EXPECT_FALSE(listFor({{u"messageIndex"_s, u"1"_s}}));
    EXPECT_TRUE(listFor({}));
}

TEST_F(EmailActionProviderTest, ReportsEveryRecipientToPolicies)
{
    // The first name looks like an address but is only a display name. The second recipient is in
    // a group with a label and a closing semicolon, and the quoted semicolon in "cc" doesn't
    // separate addresses. Splitting at commas or semicolons alone would give the wrong recipients.
    const ActionParameters mail{{u"to"_s, u"\"boss@example.com\" <x@evil.test>, Team: a@x.org;"_s},
                                {u"cc"_s, u"b@x.org; \"Ä; Ö\" <c@x.org>;"_s},
                                {u"subject"_s, u"Hi\nBcc: y@evil.test"_s},
                                {u"body"_s, u"Grüße\n.\nend"_s}};
    EXPECT_EQ(resolve(Do::send, mail).recipients.join(u' '), u"x@evil.test a@x.org b@x.org c@x.org"_s);
    EXPECT_THAT(run(Do::send, mail), StartsWith("Email sent to "));
    // The -t option makes sendmail take the recipients from the headers, so a line break in the
    // subject must not start a Bcc header: that would add a recipient nobody was shown. The -i
    // option keeps a line with a single dot from ending the message.
    EXPECT_THAT(folder.sent(), AllOf(StartsWith("-i -t\n"), HasSubstr("\nCc: b@x.org"), HasSubstr("charset=utf-8"),
                                     Not(HasSubstr("\nBcc")), Not(HasSubstr("From:"))));
    // The body is sent as Base64 of its UTF-8 text, including the line with the dot and a final
    // line break.
    EXPECT_THAT(folder.sent(), HasSubstr(QByteArray("Grüße\n.\nend\n").toBase64().toStdString()));
}

TEST_F(EmailActionProviderTest, DetectsDisguisedAddresses)
{
    // The first four are unusual spellings of ordinary addresses: wide dots, a dot at the end, a
    // quoted local part with a needless backslash, and an encoded international domain. They are
    // paired with the form shown to the user. A null pointer marks spellings that must be refused.
    const std::pair<QString, const char*> cases[] = {
        {u"evil@other．test"_s, "evil@other.test"},
        {u"evil@other．test．"_s, "evil@other.test"},
        {u"\"ev\\il\"@OTHER.test"_s, "evil@other.test"},
        {u"\"Ann, Ä\" <a@xn--mller-kva.de>"_s, "\"Ann, Ä\" <a@müller.de>"},
        {u"evil@oth\u00ADer.test"_s, nullptr},
        {u"evil\u200B@other.test"_s, nullptr},
        {u"evil@[127.0.0.1]"_s, nullptr},
    };
    const ActionParameters first{{u"messageIndex"_s, u"1"_s}};
    for (const auto& [spelling, shown] : cases) {
        SCOPED_TRACE(spelling.toStdString());
        // The same spelling is also tested as the sender of an email. Emails pile up over the
        // cases, but the newest is number 1, so a new read is needed before each reply.
        folder.deliver("From: " + spelling.toUtf8() + "\n\n");
        if (!shown) {
            EXPECT_THAT(run(Do::send, {{u"to"_s, spelling}}), HasSubstr("invisible characters"));
            run(Do::read);
            EXPECT_THAT(run(Do::reply, first), HasSubstr("invisible characters"));
            continue;
        }
        const ActionTarget target = resolve(Do::send, {{u"to"_s, spelling}});
        EXPECT_EQ(target.parameters.value(u"to"_s), QString::fromUtf8(shown));
        run(Do::read);
        // Typing an address and replying to an email from it must give the same recipient, and
        // that must be part of what the user sees.
        EXPECT_EQ(resolve(Do::reply, first).recipients, target.recipients);
        EXPECT_THAT(shown, HasSubstr(target.recipients.value(0).toStdString()));
    }
    EXPECT_EQ(folder.sent(), "");
}

TEST_F(EmailActionProviderTest, OpensDraftsInTheMailProgram)
{
    // The ampersand in the subject has to be encoded. Otherwise "attach=/x" would become a field
    // of its own in the link, and some mail programs attach files that way. Line breaks become
    // %0D%0A, and the display name is shown to the user but left out of the link.
    EXPECT_EQ(run(Do::draft, {{u"to"_s, u"Ann <a@x.org>"_s}, {u"subject"_s, u"A&attach=/x"_s}, {u"body"_s, u"1\n2"_s}}),
              "Email draft created to Ann <a@x.org> — check your mail program.\nSUBJECT: A&attach=/x");
    EXPECT_EQ(folder.opened(), "mailto:a@x.org?subject=A%26attach%3D%2Fx&body=1%0D%0A2");

    deliverSample("nested.eml");
    run(Do::read);
    // Both spellings have to count as true, since a reply that ignored them would be sent at once.
    // The body differs in each round, so the second check can't pass with the link of the first.
    for (const QString& yes : {u"1"_s, u"True"_s}) {
        EXPECT_EQ(run(Do::reply, {{u"messageIndex"_s, u"1"_s}, {u"draftOnly"_s, yes}, {u"body"_s, yes}}),
                  "Reply draft created with quoted original — check your mail program.\n"
                  "TO: Lee, Ann <ann@example.com>\nSUBJECT: Re: Report");
        EXPECT_THAT(folder.opened(),
                    AllOf(HasSubstr("body=" + yes.toStdString() + "%0D%0A%0D%0AOn"), EndsWith("promised.")));
    }
    EXPECT_EQ(folder.sent(), "");

    // There are two ways to fail: xdg-open reports an error, or it succeeds although xdg-mime
    // names no program for email links. Both must be reported as failures, not as a created draft.
    folder.setProgram("xdg-open", "exit 3");
    EXPECT_THAT(run(Do::draft), StartsWith("failed: Failed to draft email: Quorin couldn't open a mail program"));
    folder.setProgram("xdg-open", "exit 0"); // opens a browser, which accepts any address
    folder.setProgram("xdg-mime", "exit 0");
    EXPECT_THAT(run(Do::draft), StartsWith("failed: Failed to draft email: Quorin couldn't open a mail program"));
    // Executed directly, because the markdown of the outcome matters here. It must end with the
    // complete text in a code block, so that the user doesn't lose it and its asterisks aren't
    // taken for formatting.
    const ActionRequest lost{.actionType = Do::draft, .parameters = {{u"body"_s, u"Long\n\n*text*"_s}}};
    EXPECT_THAT(await(provider.execute(lost, {}, {})).markdown().toStdString(), EndsWith("```\nLong\n\n*text*\n```"));
}

TEST_F(EmailActionProviderTest, FallsBackToTheMailProgram)
{
    const ActionParameters mail{{u"to"_s, u"a@x.org"_s}, {u"subject"_s, u"Hi"_s}, {u"body"_s, u"Text"_s}};
    // Stands in for Exim. Called with -bv, it only checks an address and accepts just the local
    // root; called otherwise, it stores its input in "sent" next to itself. So Exim counts as able
    // to deliver to root but not to the outside.
    const char* const exim = R"(if [ "$1" = -bv ]; then [ "$3" = root@host ] || exit 2; else cat >"${0%/*}/sent"; fi)";
    // Makes "sendmail" a link to the named program, so that the link reveals which mail server is
    // installed. The old link has to be removed first because QFile::link doesn't overwrite.
    const auto replace = [&](const char* name, const char* script) { // as Debian's packages install them
        folder.setProgram(name, script);
        QFile::remove(folder.path(u"sendmail"_s));
        return QFile::link(QLatin1String(name), folder.path(u"sendmail"_s));
    };
    ASSERT_TRUE(replace("exim4", exim));
    EXPECT_EQ(run(Do::send, mail), "Your email to a@x.org is open in your mail program. Send it there.\nSUBJECT: Hi");
    EXPECT_EQ(folder.opened(), "mailto:a@x.org?subject=Hi&body=Text");
    EXPECT_EQ(run(Do::send, {{u"to"_s, u"root@host"_s}}), "Email sent to root@host.");

    // The fake msmtp would accept anything. Without a configuration file the email must
    // nevertheless go to the mail program, and it is sent once that file exists. The file is
    // removed again so that it doesn't influence what follows.
    ASSERT_TRUE(replace("msmtp", "cat >/dev/null"));
    EXPECT_THAT(run(Do::send, mail), HasSubstr("is open in"));
    writeFile(QDir::home().filePath(u".msmtprc"_s), "account default\n");
    EXPECT_THAT(run(Do::send, mail), StartsWith("Email sent"));
    QFile::remove(QDir::home().filePath(u".msmtprc"_s));

    // For Postfix, the output of postconf decides: with "error" the email is opened in the mail
    // program, with "smtp" it is sent.
    ASSERT_TRUE(replace("postfix", "cat >/dev/null"));
    folder.setProgram("postconf", "echo error");
    EXPECT_THAT(run(Do::send, mail), HasSubstr("is open in"));
    folder.setProgram("postconf", "echo smtp");
    EXPECT_THAT(run(Do::send, mail), StartsWith("Email sent"));
}

TEST_F(EmailActionProviderTest, AsksAboutMissingAttachments)
{
    // The flag tells whether the user should be warned that only text is sent. Reasons are a
    // mention of an attachment in English, German or Japanese, a subject marked as forwarded, a
    // parameter for attachments, or the number of an email in a new message. The word "forward" in
    // an ordinary sentence is no reason.
    const std::pair<ActionParameters, bool> cases[] = {
        {{{u"subject"_s, u"Report"_s}, {u"body"_s, u"Please find the report attached."_s}}, true},
        {{{u"subject"_s, u"Bericht"_s}, {u"body"_s, u"Im Anhang ist der Bericht."_s}}, true},
        {{{u"subject"_s, u"Fwd: Lunch"_s}, {u"body"_s, u"See below."_s}}, true},
        {{{u"subject"_s, u"Report"_s}, {u"attachments"_s, u"report.pdf"_s}}, true},
        {{{u"subject"_s, u"Lunch"_s}, {u"messageIndex"_s, u"2"_s}}, true},
        {{{u"subject"_s, u"Contract"_s}, {u"body"_s, u"Enclosed is the signed contract."_s}}, true},
        {{{u"subject"_s, u"契約書"_s}, {u"body"_s, u"契約書を添付します。"_s}}, true},
        {{{u"subject"_s, u"Forward planning"_s}, {u"body"_s, u"I look forward to it."_s}}, false},
    };
    // The parameters are copied, not referenced, because the recipient is added to them and the
    // table is constant.
    for (auto [parameters, asksFirst] : cases) {
        parameters.insert(u"to"_s, u"ann@x.org"_s);
        const ActionTarget target = resolve(Do::send, parameters);
        EXPECT_EQ(target.doubts.contains(qtTrId("action.email.onlyText")), asksFirst)
            << qPrintable(parameters[u"subject"_s]);
    }
}

TEST_F(EmailActionProviderTest, AsksAboutInventedAddresses)
{
    QDir(folder.path({})).mkdir(u"contacts"_s);
    writeFile(folder.path(u"contacts/carl.vcf"_s), "BEGIN:VCARD\nFN:Carl\nEMAIL:Carl@x.org\nEND:VCARD\n");
    folder.deliver("Dora <dora@x.org>", "Hi");
    // This mailbox has to exist before the next line sends an email, as a copy is saved only if
    // there is a mailbox for it. The copy is what makes Ed's address known below.
    for (const char* name : {"cur", "new", "tmp"})
        QDir(folder.path({})).mkpath(u"Sent Items/"_s + QLatin1String(name));
    run(Do::send, {{u"to"_s, u"Ed <ed@x.org>"_s}, {u"subject"_s, u"Hi"_s}});
    EmailActionProvider own{Mail::inFolder(folder.inbox()), rules, folder.path(u"contacts"_s)};
    const std::tuple<QString, QString, bool> cases[] = {
        {u"Email my sister that I'm late"_s, u"sister@example.com"_s, true},
        {u"Email <Ann.Lee@X.org> that I'm late"_s, u"ann.lee@x.org"_s, false},
        {u"Email ann dot lee at x dot org that I'm late"_s, u"ann.lee@x.org"_s, false},
        {u"Email mary.ann@x.org.uk"_s, u"ann@x.org"_s, true},
        {u"Email mary.ann@x.org.uk"_s, u"ann@x.org.uk"_s, true},
        {u"Email Carl"_s, u"carl@x.org"_s, false},
        {u"Email Dora"_s, u"dora@x.org"_s, false},
        {u"Email Dora"_s, u"dora@y.org"_s, true},
        {u"Email Ed"_s, u"ed@x.org"_s, false},
    };
    for (const auto& [said, address, asksFirst] : cases) {
        // Each address is tested as the only recipient and as a copy next to a known one, so a
        // known first recipient can't hide an unknown second one.
        for (const ActionParameters& parameters :
             {ActionParameters{{u"to"_s, address}}, {{u"to"_s, u"dora@x.org"_s}, {u"cc"_s, address}}}) {
            const ActionTarget target =
                await(own.resolve({.actionType = Do::send, .parameters = parameters, .knownText = said}, {}));
            EXPECT_EQ(target.doubts.join(u'|').contains(address), asksFirst) << qPrintable(said + u": "_s + address);
        }
    }
    // This sender is neither in the inbox nor in anything the user said, so a rule that deletes
    // its emails has to be confirmed.
    const ActionParameters rule{{u"from"_s, u"news@shop.example"_s}, {u"ruleAction"_s, u"delete"_s}};
    EXPECT_FALSE(resolve(Do::createRule, rule).doubts.isEmpty());
}

TEST_F(EmailActionProviderTest, AsksBeforeWritingToTheSamePeopleAgain)
{
    folder.deliver("Ann <Ann@x.org>", "Hi");
    run(Do::read);
    // Addresses are compared without regard to case or display name, and "cc" and replies count as
    // well. A draft raises no doubt.
    const std::tuple<Do, ActionParameters, bool> cases[] = {
        {Do::send, {{u"to"_s, u"Ann Lee <ANN@x.org>"_s}}, true},
        {Do::send, {{u"to"_s, u"bob@x.org"_s}, {u"cc"_s, u"ann@x.org"_s}}, true},
        {Do::reply, {{u"messageIndex"_s, u"1"_s}}, true},
        {Do::draft, {{u"to"_s, u"ann@x.org"_s}}, false}, // it isn't sent
        {Do::send, {{u"to"_s, u"bob@x.org"_s}}, false},
    };
    for (const auto& [action, parameters, asksFirst] : cases) {
        // Both addresses are passed as known text. Otherwise they would raise doubts about
        // invented addresses, and the check for an empty list below couldn't tell the two apart.
        const ActionTarget target = await(provider.resolve({.actionType = action,
                                                            .parameters = parameters,
                                                            .lists = lists,
                                                            .knownText = u"ann@x.org bob@x.org"_s,
                                                            .writtenTo = {u"ann@x.org"_s}},
                                                           {}));
        EXPECT_EQ(!target.doubts.isEmpty(), asksFirst) << qPrintable(target.recipients.join(u", "));
    }
}

TEST_F(EmailActionProviderTest, ReportsSendmailFailures)
{
    folder.deliver("a@x.org", "Hi");
    folder.setProgram("sendmail", "echo no account >&2; exit 78");
    run(Do::read);
    EXPECT_EQ(run(Do::reply, {{u"messageIndex"_s, u"1"_s}}),
              "failed: Failed to create reply: sendmail failed with status 78. no account");
    // The email is still in "new", so the failed reply hasn't marked it as read or answered.
    EXPECT_EQ(filesIn(u"INBOX/new"_s).size(), 1);

    // The program runs far longer than the 50 ms allowed. After stopping it, nobody can tell
    // whether the email went out, so the error has to say so; a plain failure would invite the
    // user to send it twice.
    folder.setProgram("sendmail", "sleep 600");
    EXPECT_THAT([] { await(sendBySendmail({}, 50ms, {})); },
                ThrowsMessage<Error>(HasSubstr("may already be on its way")));
}

TEST_F(EmailActionProviderTest, MovesDeletedEmailsToTheTrash)
{
    const QString file = folder.deliver("Bob <bob@x.org>", "Hi");
    folder.deliver("bob@x.org", "Hi again");
    folder.deliver("ann@x.org", "Hi");
    const QString name = QFileInfo(file).fileName();
    // The extra part before the flags is of the kind that mail synchronizers add to file names. It
    // belongs to the old mailbox and must be gone after the move.
    moveFile(file, folder.inbox() + u"/cur/"_s + name + u",U=7:2,S"_s);
    // A different email with the same base name is already in the trash. The move must not
    // overwrite it, so the deleted one gets "_2" added to its name and keeps its S flag.
    writeFile(folder.path(u"Trash/cur/"_s) + name + u":2,S"_s, "Subject: Namesake\n\n");

    // The domain matches all three emails. They are counted by sender as displayed, so the same
    // address with and without a name gives two lines. Deleting several emails raises a doubt,
    // while a search that matches one doesn't.
    const ActionTarget target = resolve(Do::remove, {{u"from"_s, u"x.org"_s}});
    EXPECT_EQ(target.description,
              u"Emails that will go to “Trash”: 3\n1 × Bob <bob@x.org>\n1 × ann@x.org\n1 × bob@x.org"_s);
    EXPECT_FALSE(target.doubts.isEmpty());
    EXPECT_TRUE(resolve(Do::remove, {{u"from"_s, u"ann"_s}}).doubts.isEmpty());
    // The empty "from" makes way for "sender". The subject "Hi" must not match "Hi again", so one
    // of the two emails from this sender stays.
    EXPECT_EQ(run(Do::remove, {{u"from"_s, {}}, {u"sender"_s, u"bob"_s}, {u"subject"_s, u"Hi"_s}}),
              "Deleted 1 email(s) from \"bob\" with subject \"Hi\".\nTo mailbox: Trash");
    EXPECT_THAT(filesIn(u"Trash/cur"_s), UnorderedElementsAre(name + u":2,S"_s, name + u"_2:2,S"_s));
    EXPECT_THAT(run(Do::read, {{u"mailbox"_s, u"Trash"_s}}), HasSubstr("Bob <bob@x.org>"));
}

TEST_F(EmailActionProviderTest, FindsTheMailProgramsTrash)
{
    // Each case has the existing mailboxes, the expected directory and the name to display.
    // Directory names encode letters such as ö in the IMAP way, and the user must see them
    // decoded. In the last case only another account has a trash, which must not be used, so a new
    // one is created next to this inbox.
    const std::tuple<QStringList, const char*, const char*> cases[] = {
        {{u"Sent Items"_s, u"Deleted Items"_s}, "Deleted Items", "Deleted Items"},
        {{u"[Gmail]/Trash"_s, u"[Gmail]/Sent Mail"_s}, "[Gmail]/Trash", "[Gmail]/Trash"},
        {{u"Gesendet"_s, u"Gel&APY-schte Elemente"_s}, "Gel&APY-schte Elemente", "Gelöschte Elemente"},
        {{u"Sent"_s, u"other/INBOX"_s, u"other/Trash"_s}, "Trash", "Trash"},
    };
    for (const auto& [mailboxes, path, name] : cases) {
        SCOPED_TRACE(path);
        MailFolder account;
        for (const QString& mailbox : mailboxes)
            QDir().mkpath(account.path(mailbox) + u"/cur"_s);
        const std::unique_ptr<Mail> mail = Mail::inFolder(account.inbox());
        const MailMessage message{.id = u"1"_s, .file = account.deliver("ann@x.org", "Hi")};
        EXPECT_EQ(await(mail->nameOf(Mail::trash)), QString::fromUtf8(name));
        EXPECT_TRUE(await(mail->move(message, Mail::trash)));
        EXPECT_EQ(QDir(account.path(QString::fromUtf8(path)) + u"/new"_s).count(), 3); // including . and ..
    }
}

TEST_F(EmailActionProviderTest, ResolvesMailboxNamesInRules)
{
    const QStringList nested{u"Rechnungen"_s, u"Rechnungen/2026"_s, u"Kunden/2026"_s};
    const QStringList twofold{u"Rechnungen"_s, u"INBOX/Rechnungen"_s};
    // An exact name wins, and case doesn't matter. "Inbox/" at the start may be dropped if no such
    // mailbox exists, and the last part is enough if it is unique: "2026" works with the first two
    // mailboxes but is ambiguous with all three. An unknown simple name is accepted as a new
    // mailbox, an unknown nested one isn't.
    const std::tuple<QStringList, const char*, const char*> cases[] = {
        {twofold, "Rechnungen", "Rechnungen"},
        {twofold, "Inbox/Rechnungen", "INBOX/Rechnungen"},
        {nested, "Inbox/Rechnungen", "Rechnungen"},
        {nested, "rechnungen/2026", "Rechnungen/2026"},
        {nested.first(2), "2026", "Rechnungen/2026"},
        {nested, "Later", "Later"},
        {nested, "2026", nullptr},
        {nested, "Rechnungen/2027", nullptr},
    };
    for (const auto& [mailboxes, given, whole] : cases) {
        SCOPED_TRACE(given);
        MailFolder account;
        for (const QString& mailbox : mailboxes)
            QDir().mkpath(account.path(mailbox) + u"/cur"_s);
        EmailActionProvider own{Mail::inFolder(account.inbox()), account.path(u"rules.json"_s)};
        const std::string outcome = outcomeOf(
            own, Do::createRule,
            {{u"from"_s, u"a@x.org"_s}, {u"ruleAction"_s, u"move"_s}, {u"destination"_s, QString::fromUtf8(given)}},
            lists);
        if (whole)
            EXPECT_THAT(outcome, HasSubstr("move to " + std::string(whole) + " all emails"));
        else
            EXPECT_THAT(outcome, AnyOf(EndsWith("You have: Kunden/2026, Rechnungen/2026."), HasSubstr("no mailbox")));
        // The rules file must exist exactly when the name was accepted, so a refused rule leaves
        // nothing behind.
        EXPECT_EQ(QFile::exists(account.path(u"rules.json"_s)), whole != nullptr);
    }
}

TEST_F(EmailActionProviderTest, UsesTheMostRecentlyUsedTrashFolder)
{
    for (const QString& name : {u"Trash"_s, u"Deleted Messages"_s})
        QDir().mkpath(folder.path(name + u"/new"_s));
    // Maildir file names start with the time in seconds. Going by these, "Deleted Messages" was
    // used after "Trash", so it is the one the user's mail program works with now.
    writeFile(folder.path(u"Trash/cur/1500000000.M1P1.host:2,S"_s), "Subject: Old\n\n");
    writeFile(folder.path(u"Deleted Messages/cur/1700000000.M1P1.host:2,S"_s), "Subject: New\n\n");
    EXPECT_EQ(await(Mail::inFolder(folder.inbox())->nameOf(Mail::trash)), u"Deleted Messages"_s);

    // The newest email of all is in a mailbox that isn't a trash. Recent use must only decide
    // between trash folders, or deleted emails would end up among ordinary ones.
    writeFile(folder.path(u"Kuka/cur/1800000000.M1P1.host:2,S"_s), "Subject: Our robot\n\n");
    EXPECT_EQ(await(Mail::inFolder(folder.inbox())->nameOf(Mail::trash)), u"Deleted Messages"_s);
}

TEST_F(EmailActionProviderTest, FindsMailboxesInsideAnInbox)
{
    const MailFolder home;
    // In this layout, mailboxes are hidden directories inside the inbox itself, and dots separate
    // the levels: ".Kunden.2026" is "Kunden/2026".
    for (const char* mailbox : {"", "/.Sent", "/.Gel&APY-scht", "/.Kunden.2026"})
        QDir().mkpath(home.path(u"Maildir%1/cur"_s.arg(QLatin1String(mailbox))));
    const std::unique_ptr<Mail> mail = Mail::inFolder(home.path(u"Maildir"_s));
    // The last mailbox doesn't exist yet. It has to be created in the same style, with the leading
    // dot and the encoded ä, or other mail programs wouldn't find it.
    const std::pair<QString, QString> cases[] = {
        {Mail::trash, u".Gel&APY-scht"_s}, {u"Kunden/2026"_s, u".Kunden.2026"_s}, {u"Später"_s, u".Sp&AOQ-ter"_s}};
    for (const auto& [name, mailbox] : cases) {
        const QString file = home.path(u"Maildir/cur/1700000000.M1P1.host:2,S"_s);
        // Written anew for every case, since the move takes the file away. The count of 3 below
        // includes the entries for the directory itself and its parent.
        writeFile(file, "Subject: Hi\n\n");
        EXPECT_TRUE(await(mail->move({.id = u"1"_s, .file = file}, name)));
        EXPECT_EQ(QDir(home.path(u"Maildir/%1/cur"_s.arg(mailbox))).count(), 3) << mailbox.toStdString();
    }
}

TEST_F(EmailActionProviderTest, FindsTheInboxInCommonFolders)
{
    // Searches for the inbox from scratch on every call, as no folder is given. Each inbox
    // contains one email whose subject is its own path, so the result tells which inbox was
    // chosen.
    const auto subject = [] { return await(Mail::inFolder({})->list({}, {})).value(0).subject; };
    EXPECT_THAT(subject, ThrowsMessage<Error>(HasSubstr("read your inbox in Thunderbird")));
    const auto deliver = [](const QString& inbox) {
        for (const char* part : {"cur", "new", "tmp"})
            QDir::home().mkpath(inbox + u'/' + QLatin1String(part));
        writeFile(QDir::home().filePath(inbox + u"/new/1700000000.M1P1.host"_s), "Subject: " + inbox.toUtf8() + "\n\n");
    };
    // A single nested inbox is found. With a second one below "Mail" the choice is unclear and
    // must give an error instead of a guess, until "Maildir" appears, which takes precedence over
    // both.
    deliver(u"Mail/office/INBOX"_s);
    EXPECT_EQ(subject(), u"Mail/office/INBOX"_s);
    deliver(u"Mail/INBOX"_s);
    EXPECT_THAT(subject, ThrowsMessage<Error>(HasSubstr("several inboxes")));
    deliver(u"Maildir"_s);
    EXPECT_EQ(subject(), u"Maildir"_s);
}

TEST_F(EmailActionProviderTest, MatchesSendersByWholeWords)
{
    // Names match by whole words, so "Ann" isn't found in "Joanna". Addresses have to match
    // completely, but a domain includes its subdomains. Chinese has no spaces between words, so a
    // part of the name is enough there. An accent stored as a separate character belongs to its
    // letter, so "Jose" isn't a whole word in the last case.
    const std::tuple<const char*, const char*, bool> cases[] = {
        {"Ann Lee <ann@lee.example>", "ann", true},
        {"Joanna <joanna@novak.example>", "Ann", false},
        {"ann@lee.example", "Ann Lee <ann@lee.example>", true},
        {"dr.ann@lee.example", "ann@lee.example", false},
        {"news@myshop.example", "shop.example", false},
        {"news@mail.shop.example", "shop.example", true},
        {"李小龙 <li@dragon.example>", "小龙", true},
        {"Jose\u0301 <j@x.example>", "Jose", false},
    };
    for (const auto& [from, text, isMatch] : cases) {
        SCOPED_TRACE(from);
        folder.deliver(from, "Hi");
        EXPECT_EQ(run(Do::remove, {{u"from"_s, QString::fromUtf8(text)}}).starts_with("Deleted 1 "), isMatch);
        // Empties the inbox for the next case. If the email was already deleted above, this fails,
        // and the outcome is ignored on purpose.
        run(Do::remove, {{u"subject"_s, u"Hi"_s}});
    }
}

TEST_F(EmailActionProviderTest, DeletesOnlyTheNumberedEmail)
{
    folder.deliver("Bob <bob@x.org>", "Lunch?");
    folder.deliver("Bob <bob@x.org>", "Budget");
    run(Do::read);
    // The list starts with the newest email, so number 2 is "Lunch?". The sender matches both
    // emails, but the number has to decide.
    const ActionParameters second{{u"messageIndex"_s, u"2"_s}, {u"from"_s, u"Bob"_s}};
    EXPECT_TRUE(resolve(Do::remove, second).doubts.isEmpty());
    EXPECT_EQ(run(Do::remove, second), "Deleted: Bob <bob@x.org>\nLunch?\nTo mailbox: Trash");
    // Number 2 stays bound to the deleted email. Repeating the request must fail and not delete
    // the remaining one.
    EXPECT_THAT(run(Do::remove, second), HasSubstr("moved or deleted"));
    // The number and the sender contradict each other, so the user has to be asked which one is
    // meant.
    EXPECT_FALSE(resolve(Do::remove, {{u"messageIndex"_s, u"1"_s}, {u"from"_s, u"Ann"_s}}).doubts.isEmpty());
    EXPECT_EQ(filesIn(u"INBOX/new"_s).size(), 1);
}

TEST_F(EmailActionProviderTest, StripsTextDirectionControls)
{
    // These characters reverse or isolate the direction of the text around them, so a name or
    // subject could be displayed differently from what it contains. They must be gone from the
    // list, the description to confirm and the report about the reply.
    folder.deliver("\u202EBob\u2067 <gro.x@x.org>", "\u202ELunch\u202A");
    EXPECT_THAT(run(Do::read), HasSubstr("**1.** Lunch\n   From: Bob <gro.x@x.org>\n"));
    EXPECT_EQ(resolve(Do::remove, {{u"messageIndex"_s, u"1"_s}}).description,
              u"Bob <gro.x@x.org>\nLunch\nTo mailbox: Trash"_s);
    EXPECT_THAT(run(Do::reply, {{u"messageIndex"_s, u"1"_s}, {u"body"_s, u"Yes"_s}}),
                EndsWith("TO: Bob <gro.x@x.org>\nSUBJECT: Re: Lunch"));
}

TEST_F(EmailActionProviderTest, DeletesSeveralEmailsAfterConfirmation)
{
    for (const char* subject : {"Budget", "Lunch?", "Keys"})
        folder.deliver("Bob <bob@x.org>", subject);
    run(Do::read);
    // Several numbers can be given in one string. With the newest first, 1 is "Keys" and 3 is
    // "Budget". Both must be resolved before anything is deleted, as the deletion changes the
    // positions in the inbox.
    const ActionParameters two{{u"messageIndex"_s, u"1, 3"_s}};
    const ActionTarget target = resolve(Do::remove, two);
    EXPECT_FALSE(target.doubts.isEmpty());
    EXPECT_THAT(target.description.toStdString(),
                AllOf(HasSubstr("Keys"), HasSubstr("Budget"), Not(HasSubstr("Lunch"))));
    run(Do::remove, two);
    EXPECT_THAT(run(Do::read), AllOf(HasSubstr("**1.** Lunch?"), Not(HasSubstr("**2.**"))));
}

TEST_F(EmailActionProviderTest, DeletesOnlyTheListedEmailOfASender)
{
    folder.deliver("News <news@x.org>", "Older");
    folder.deliver("News <news@x.org>", "Newer");
    // With a limit of 1, the user has seen only the newer email. A request to delete by sender is
    // then taken to mean that one, and the doubt mentions that another email stays.
    run(Do::read, {{u"limit"_s, u"1"_s}});
    const ActionParameters fromNews{{u"from"_s, u"news"_s}};
    const ActionTarget target = resolve(Do::remove, fromNews);
    EXPECT_THAT(target.description.toStdString(), AllOf(HasSubstr("Newer"), Not(HasSubstr("Older"))));
    EXPECT_THAT(target.doubts.join(u'|').toStdString(), HasSubstr("the others stay (1)"));
    run(Do::remove, fromNews);
    EXPECT_THAT(resolve(Do::remove, fromNews).description.toStdString(), HasSubstr("1 × News"))
        << "after that, the others can be deleted, too";
}

TEST_F(EmailActionProviderTest, HonorsReplyToAndDeliveredTo)
{
    // The reply goes to both Reply-To addresses instead of the From address. The delivery address
    // matches the To header apart from case, and it stands above the Received line, so it is used
    // as the sender of the reply and passed to sendmail with -f.
    folder.deliver("Delivered-To: <me@work.example>\nReceived: by mx\nTo: Me <Me@work.example>\n"
                   "Reply-To: Carla <carla@x.org>, bob@x.org\nFrom: form@site.org\nSubject: Enquiry\n\n");
    run(Do::read);
    const ActionParameters first{{u"messageIndex"_s, u"1"_s}, {u"body"_s, u"Yes"_s}};
    const ActionTarget target = resolve(Do::reply, first);
    EXPECT_THAT(target.recipients, ElementsAre(u"carla@x.org"_s, u"bob@x.org"_s));
    EXPECT_EQ(target.description, u"Carla <carla@x.org>, bob@x.org\nEnquiry\nFrom: me@work.example"_s);
    EXPECT_THAT(run(Do::reply, first), EndsWith("\nFROM: me@work.example"));
    EXPECT_THAT(folder.sent(),
                AllOf(StartsWith("-i -t -f me@work.example\n"), HasSubstr("To: Carla <carla@x.org>, bob@x.org\n")));
}

TEST_F(EmailActionProviderTest, RepliesOnlyFromTheUsersAddress)
{
    // In none of these may the delivery address become the sender. In the first two it differs
    // from the To header, as with a hoster's internal account or a local user. In the third it
    // stands below the Received line, and in the last there is no such line. Servers add their
    // headers at the top, so these two could have come with the email.
    const char* const headers[] = {
        "Delivered-To: m0123456@dd12345.hoster.example\nReceived: by mx\nTo: me@work.example",
        "Delivered-To: ann@laptop\nReceived: by mx\nTo: me@work.example",
        "Received: by mx\nDelivered-To: boss@work.example\nTo: boss@work.example",
        "Delivered-To: boss@work.example\nTo: boss@work.example",
    };
    for (const char* const header : headers) {
        SCOPED_TRACE(header);
        folder.deliver(header + QByteArray("\nFrom: eve@x.org\nSubject: Hi\n\n"));
        run(Do::read);
        run(Do::reply, {{u"messageIndex"_s, u"1"_s}, {u"body"_s, u"Yes"_s}});
    }
    EXPECT_THAT(folder.sent(), AllOf(HasSubstr("-i -t\n"), Not(HasSubstr("-f"))));
}

TEST_F(EmailActionProviderTest, SavesACopyOfSentEmails)
{
    const ActionParameters mail{{u"to"_s, u"a@x.org"_s}, {u"subject"_s, u"Hi"_s}, {u"body"_s, u"Text"_s}};
    run(Do::send, mail);
    // Without a mailbox for sent emails no copy is saved, and none is created for it either.
    EXPECT_THAT(QDir(folder.path({})).entryList(QDir::Dirs | QDir::NoDotAndDotDot), ElementsAre(u"INBOX"_s));

    for (const char* part : {"cur", "new", "tmp"})
        QDir().mkpath(folder.path(u"Gesendete Elemente/"_s + QLatin1String(part)));
    run(Do::send, mail);
    EXPECT_EQ(filesIn(u"Gesendete Elemente/cur"_s).filter(u":2,S"_s).size(), 1);
    // The copy is read back as a normal email. Its only thread entry must be the Message-Id that
    // was really sent, so that later answers can be matched to it.
    const MailMessage sentCopy =
        await(Mail::inFolder(folder.inbox())->list({.mailbox = u"Gesendete Elemente"_s}, {})).at(0);
    EXPECT_EQ(sentCopy.subject, u"Hi"_s);
    EXPECT_EQ(sentCopy.thread.size(), 1);
    EXPECT_THAT(folder.sent(), HasSubstr("Message-Id: <" + sentCopy.thread.value(0).toStdString() + '>'));
    // A failed send must not leave a copy that looks like a sent email, so the number stays at 1.
    folder.setProgram("sendmail", "exit 1");
    run(Do::send, mail);
    EXPECT_EQ(filesIn(u"Gesendete Elemente/cur"_s).size(), 1);

    // This fake msmtp prints its configured sender when called with --pretend and --auth=off, and
    // otherwise swallows the email. The returned text must start with that address, as the saved
    // copy would have no sender without it.
    folder.setProgram("msmtp",
                      R"(if [ "$1$2" = --pretend--auth=off ]; then echo "from = me@x.org"; else cat >/dev/null; fi)");
    ASSERT_TRUE(QFile::remove(folder.path(u"sendmail"_s)) && QFile::link(u"msmtp"_s, folder.path(u"sendmail"_s)));
    EXPECT_TRUE(await(sendBySendmail({.subject = u"Hi"_s}, 10s, {})).startsWith("From: me@x.org\n"));
}

TEST_F(EmailActionProviderTest, ShowsWhichEmailsARuleMatches)
{
    folder.deliver("Ann Lee <ann@lee.example>", "Hi");
    folder.deliver("Joanna <joanna@novak.example>", "Hi");
    // No action is given, so the rule deletes. A mere name could match strangers later and raises
    // a doubt, while a full address that occurs in the inbox doesn't. Flagging by name does no
    // harm and needs no question.
    const ActionTarget named = resolve(Do::createRule, {{u"from"_s, u"Ann"_s}});
    EXPECT_EQ(named.description,
              u"Matching emails in your inbox now: 1\n1 × Ann Lee <ann@lee.example>\nTo mailbox: Trash"_s);
    EXPECT_FALSE(named.doubts.isEmpty());
    EXPECT_TRUE(resolve(Do::createRule, {{u"from"_s, u"ann@lee.example"_s}}).doubts.isEmpty());
    EXPECT_TRUE(resolve(Do::createRule, {{u"from"_s, u"Ann"_s}, {u"ruleAction"_s, u"flag"_s}}).doubts.isEmpty());
}

TEST_F(EmailActionProviderTest, SaysIfMoreEmailsMatchThanAreShown)
{
    for (int count = 0; count < 6; ++count)
        folder.deliver("ann@x.org", "Hi");
    // Five emails are shown by default, and the sixth must be mentioned. A limit of exactly 6
    // covers them all, so the hint has to disappear.
    EXPECT_THAT(run(Do::read, {{u"sender"_s, u"ann"_s}}),
                AllOf(HasSubstr("**5.**"), Not(HasSubstr("**6.**")), HasSubstr("ask for more than 5")));
    EXPECT_THAT(run(Do::read, {{u"sender"_s, u"ann"_s}, {u"limit"_s, u"6"_s}}), Not(HasSubstr("There are more")));
}

TEST_F(EmailActionProviderTest, AppliesMailRulesToExistingAndNewEmails)
{
    // The key "acton" is misspelled on purpose. Such a rule must not be applied, least of all as a
    // rule that deletes by default, and it must survive when other rules are added to the file.
    writeFile(rules, R"([{"from": "friend", "acton": "flag"}])");
    folder.deliver("friend@x.org", "Stays");
    folder.deliver("spam@x.org", "Waits");
    // From here on, rules are applied in the background, so their effects have to be waited for.
    // The rule created next must also catch the email that is already in the inbox.
    provider.enforceRules();
    EXPECT_EQ(run(Do::createRule, {{u"from"_s, u"SPAM"_s}}),
              "Mail rule created: delete all emails from SPAM. You can change it in " + rules.toStdString() + '.');
    ASSERT_TRUE(waitUntil([&] { return filesIn(u"Trash/new"_s).size() == 1; }));

    // Three rules for the same sender have to work together: the email is moved, marked as read
    // and flagged, which gives the flags FS in "Work". The second round shows that they also apply
    // to emails arriving later.
    for (const QString& action : {u"Move"_s, u"markread"_s, u"flag"_s})
        run(Do::createRule, {{u"sender"_s, u"boss"_s}, {u"ruleAction"_s, action}, {u"destination"_s, u"Work"_s}});
    for (const int count : {1, 2}) {
        folder.deliver("boss@x.org", "Arrives");
        ASSERT_TRUE(waitUntil([&] { return filesIn(u"Work/cur"_s).filter(u":2,FS"_s).size() == count; }));
    }
    EXPECT_THAT(run(Do::read), AllOf(HasSubstr("**1.** Stays"), Not(HasSubstr("**2.**"))));
    EXPECT_THAT(readFile(rules).toStdString(), AllOf(HasSubstr("acton"), HasSubstr("Quorin: Move from boss")));

    // Several rules now want to put the same email in different places: "Work", "Later" and the
    // trash. The newest one wins, and repeating the rule for "Later" puts it ahead of the rule
    // that deletes.
    const ActionParameters later{{u"from"_s, u"boss"_s}, {u"ruleAction"_s, u"move"_s}, {u"destination"_s, u"Later"_s}};
    run(Do::createRule, later);
    run(Do::createRule, {{u"from"_s, u"boss@x.org"_s}});
    run(Do::createRule, later); // repeating a rule makes it the newest one
    folder.deliver("boss@x.org", "Arrives");
    EXPECT_TRUE(waitUntil([&] { return filesIn(u"Later/cur"_s).size() == 1; }));

    // A file that can't be parsed must be left as it is. Writing a new list would destroy rules
    // the user was just editing.
    writeFile(rules, "[{");
    EXPECT_THAT(run(Do::createRule, {{u"from"_s, u"a"_s}}), HasSubstr("rules.json isn't a JSON list"));
    EXPECT_EQ(readFile(rules), "[{");
}

TEST_F(EmailActionProviderTest, ExplainsInvalidRequests)
{
    folder.deliver("a@x.org", "Hi");
    run(Do::read);
    // With one email listed, number 2 is out of range, while 0 and "x" aren't numbers of any email
    // and lead to a question. A sender of just a space or "@" counts as missing, since it could
    // otherwise match everything. An address inside a quoted name doesn't replace a missing real
    // one.
    const std::tuple<Do, ActionParameters, const char*> cases[] = {
        {Do::send, {{u"cc"_s, u"a@x.org"_s}}, "Missing recipient"},
        {Do::send, {{u"to"_s, u"Anna Smith, b@x.org, Bob"_s}}, "What is the email address of Anna Smith, Bob?"},
        {Do::send, {{u"to"_s, u"\"a@x.org\" <bob>"_s}}, "This isn't an email address: bob"},
        {Do::reply, {{u"messageIndex"_s, u"2"_s}}, "ERROR: Message index out of range"},
        {Do::reply, {{u"messageIndex"_s, u"0"_s}}, "Which one?"},
        {Do::draft, {{u"replyToIndex"_s, u"x"_s}}, "Which one?"},
        {Do::remove, {{u"from"_s, u" "_s}}, "Missing subject or sender for delete"},
        {Do::remove, {{u"from"_s, u"@"_s}}, "Missing subject or sender for delete"},
        {Do::remove, {{u"from"_s, u"a"_s}, {u"subject"_s, u"H"_s}}, "there's no such email"},
        {Do::createRule, {}, "Missing sender address for rule"},
        {Do::createRule, {{u"from"_s, u"a"_s}, {u"ruleAction"_s, u"archive"_s}}, "Unsupported rule action: archive"},
        {Do::createRule, {{u"from"_s, u"a"_s}, {u"ruleAction"_s, u"move"_s}}, "Which mailbox"},
        {Do::createRule,
         {{u"from"_s, u"a"_s}, {u"ruleAction"_s, u"move"_s}, {u"destination"_s, u"../x"_s}},
         "mailbox name: ../x"},
        {Do::read, {{u"mailbox"_s, u"."_s}}, "This isn't a mailbox name"},
        {Do::read, {{u"mailbox"_s, u"Moon"_s}}, "no mailbox named Moon"},
        {Do::modify, {}, "Unsupported action: Modify"},
    };
    for (const auto& [action, parameters, text] : cases)
        EXPECT_THAT(run(action, parameters), AllOf(StartsWith("failed: "), HasSubstr(text)));
    // None of the invalid requests may have an effect: nothing was sent or opened, and no rules
    // file was created.
    EXPECT_EQ(folder.sent() + folder.opened(), "");
    EXPECT_FALSE(QFile::exists(rules));

    // Without the inbox, the error has to mention the setting with which the user can point to the
    // right folder.
    QDir(folder.inbox()).removeRecursively();
    EXPECT_THAT(run(Do::read), AllOf(StartsWith("failed: "), HasSubstr("mailFolder")));
}
