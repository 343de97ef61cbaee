/*
 * Checks how the application that receives dictated text, and the title of its window, decide the
 * text format and whether a text counts as correspondence, as code or as a question for the chat.
 * The title isn't passed along with the application: tests write it into one ScriptedWorkspace,
 * installed in place of Workspace, and the code under test reads it from there. It must therefore
 * be set before the call that depends on it, and it lasts until something replaces it. editedFile
 * is the exception, since it gets its title as an argument. The last tests cover what comes from
 * Settings and from the transcript itself.
 */
#include "dictation/TargetContext.h"

#include "config/Settings.h"
#include "dictation/requests/RequestClassifiers.h"
#include "dictation/requests/SpokenRequest.h"
#include "platform/KnownApplications.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedWorkspace.h"

#include <gtest/gtest.h>
#include <QDir>
#include <QFile>
#include <QProcess>

using namespace Qt::StringLiterals;

class TargetContextTest : public testing::Test
{
protected:
    // GoogleTest calls this once, before the first test of the suite, so the tests write to the
    // same object rather than to a fresh one each.
    static void SetUpTestSuite() { workspace = install<Workspace, ScriptedWorkspace>(); }

    // Static because SetUpTestSuite runs without a fixture object. The fixture only borrows the
    // workspace and never deletes it.
    static inline ScriptedWorkspace* workspace;
};

TEST_F(TargetContextTest, ChoosesTheTextFormatByApplication)
{
    // Window classes and the format expected for them. "Codebook" begins with "Code" but must get
    // the default format, so comparing the beginning of a name isn't enough. On the other hand,
    // "org.example.webmail" and "st-256color" must be recognized although they carry extra parts.
    const struct
    {
        Application application;
        TextFormat::Kind format;
    } cases[] = {
        {applicationOfClass(u"thunderbird-default"_s), TextFormat::email},
        {applicationOfClass(u"Slack"_s), TextFormat::slack},
        {applicationOfClass(u"XTerm"_s), TextFormat::terminal},
        {applicationOfClass(u"UXTerm"_s), TextFormat::terminal},
        {applicationOfClass(u"Code"_s), TextFormat::code},
        {applicationOfClass(u"Codebook"_s), TextFormat::defaultFormat},
        {applicationOfClass(u"obsidian"_s), TextFormat::notes},
        {applicationOfClass(u"Mousepad"_s), TextFormat::defaultFormat},
        {applicationOfClass(u"PyCharm Community Edition"_s), TextFormat::code},
        {applicationOfClass(u"org.example.webmail"_s), TextFormat::email},
        {applicationOfClass(u"deepin-terminal"_s), TextFormat::terminal},
        {applicationOfClass(u"st-256color"_s), TextFormat::terminal},
    };
    for (const auto& [application, format] : cases) {
        EXPECT_EQ(createFormattingContext(application, {}).appType, format) << application.name.toStdString();
        // Checks both directions: PyCharm has to count as an IDE, and a terminal such as XTerm
        // must not.
        EXPECT_EQ(isIDEApp(application), format == TextFormat::code) << application.name.toStdString();
    }
    // An empty Application, as when the target is unknown, must lead to the default format and not
    // to a failure.
    EXPECT_EQ(createFormattingContext({}, {}).appType, TextFormat::defaultFormat);
    EXPECT_FALSE(isIDEApp({}));
}

TEST_F(TargetContextTest, ChoosesTheTextFormatByWebPage)
{
    // The rows come in three groups. The first has pages that must be recognized. The second has
    // pages that merely mention a service, such as "Slack - Wikipedia", or windows of programs
    // that aren't browsers, and must stay at the default. The third has mail programs, where a
    // window for writing a message gets the email format and the mailbox doesn't.
    const struct
    {
        // The window class, which is a file manager or a mail program in some rows.
        QString browser;
        // The page title usually comes first, then perhaps a profile, then the browser's name.
        // Counters like "(2)", the kind of dash, the word order, zero-width spaces and marks for
        // the writing direction vary, so cutting off one fixed ending wouldn't find the service.
        QString title;
        TextFormat::Kind format;
    } cases[] = {
        {u"firefox-esr"_s, u"(2) WhatsApp — Mozilla Firefox"_s, TextFormat::message},
        {u"Google-chrome"_s, u"Inbox (12) - me@gmail.com - Gmail - Google Chrome"_s, TextFormat::email},
        {u"Google-chrome"_s, u"Lunch on 3 May - me@gmail.com - Gmail - Google Chrome (Incognito)"_s, TextFormat::email},
        {u"Google-chrome"_s, u"WhatsApp"_s, TextFormat::message}, // in its own window
        {u"Chromium"_s, u"Inbox | me@proton.me | Proton Mail - Chromium"_s, TextFormat::email},
        {u"Chromium"_s, u"(1) Roundcube Webmail :: Inbox - Chromium"_s, TextFormat::email},
        {u"Brave-browser"_s, u"Element [3] | Anna - Brave"_s, TextFormat::message},
        {u"Vivaldi-stable"_s, u"• Discord | Friends - Vivaldi"_s, TextFormat::message},
        {u"Opera"_s, u"general (Channel) - Fernhill - Slack - Opera"_s, TextFormat::slack},
        {u"Microsoft-edge"_s, u"Mail - Ada - Outlook - Personal - Microsoft\u200b Edge"_s, TextFormat::email},
        {u"Microsoft-edge"_s, u"Yahoo Mail and 3 more pages - Work - Microsoft\u200b Edge"_s, TextFormat::email},
        {u"Microsoft-edge"_s, u"WhatsApp e altre 3 pagine - Personale – Microsoft\u200b Edge"_s, TextFormat::message},
        {u"Chromium"_s, u"\u200f\u202a(2) WhatsApp - Chromium\u202c\u200f"_s, TextFormat::message}, // in Hebrew
        {u"Chromium"_s, u"Ada (DM) - Fernhill - Slack -- Chromium"_s, TextFormat::slack},           // in Hungarian
        {u"Chromium"_s, u"Discord | #general | Fernhill - Games: Chromium"_s, TextFormat::message}, // in Catalan
        {u"Chromium"_s, u"WhatsApp Web - (1) WhatsApp"_s, TextFormat::message},                     // installed
        {u"Google-chrome"_s, u"Telegram Web A - Ada"_s, TextFormat::message},
        {u"firefox"_s, u"(1) Ada - Fernhill Mattermost — Mozilla Firefox"_s, TextFormat::message},
        {u"firefox"_s, u"#general > lunch - Fernhill - Zulip — Mozilla Firefox"_s, TextFormat::message},
        {u"WebApp-Zimbra2749"_s, u"Zimbra: Posteingang (3)"_s, TextFormat::email},
        {u"firefox"_s, u"(2) WhatsApp — Work — Mozilla Firefox"_s, TextFormat::message}, // of a profile
        {u"firefox"_s, u"Inbox – Fastmail — Work — Mozilla Firefox"_s, TextFormat::email},
        {u"firefox"_s, u"Google Messages für das Web — Mozilla Firefox"_s, TextFormat::message},
        {u"firefox"_s, u"(1) Posteingang • Chats — Mozilla Firefox"_s, TextFormat::message},
        {u"firefox"_s, u"Ada (@ada) • Instagram-Fotos und -Videos — Mozilla Firefox"_s, TextFormat::message},
        {u"firefox"_s, u"(2) Slack | LinkedIn — Mozilla Firefox"_s, TextFormat::message},
        {u"firefox"_s, u"(20+) Messenger | Facebook — Mozilla Firefox"_s, TextFormat::message},
        {u"firefox"_s, u"Nachrichten / X — Mozilla Firefox"_s, TextFormat::message},
        {u"firefox"_s, u"A walk on Sunday? : r/fernhill — Mozilla Firefox"_s, TextFormat::message},
        {u"firefox"_s, u"Add prices by ada · Pull Request #12 · fernhill/shop — Mozilla Firefox"_s,
         TextFormat::message},
        {u"firefox"_s, u"Add prices (!12) · Merge requests · fernhill / shop · GitLab — Mozilla Firefox"_s,
         TextFormat::message},
        {u"firefox"_s, u"prices - Jupyter Notebook — Mozilla Firefox"_s, TextFormat::code},
        {u"Chromium"_s, u"prices.ipynb (1) - JupyterLab - Chromium"_s, TextFormat::code},
        {u"Google-chrome"_s, u"prices.ipynb - Colab - Google Chrome"_s, TextFormat::code},

        {u"firefox"_s, u"Jupyter Notebook - Wikipedia — Mozilla Firefox"_s, TextFormat::defaultFormat},
        {u"firefox"_s, u"Gmail turns 20 — The Fernhill Herald — Mozilla Firefox"_s, TextFormat::defaultFormat},
        {u"firefox"_s, u"Slack - Wikipedia — Mozilla Firefox"_s, TextFormat::defaultFormat},
        {u"firefox"_s, u"WhatsApp — Wikipédia — Mozilla Firefox"_s, TextFormat::defaultFormat},
        {u"firefox"_s, u"Telegram: Contact @ada — Mozilla Firefox"_s, TextFormat::defaultFormat},
        {u"firefox"_s, u"Zimbra: what's new - The Fernhill Herald — Mozilla Firefox"_s, TextFormat::defaultFormat},
        {u"firefox"_s, u"Rain in the hills | GMX — Mozilla Firefox"_s, TextFormat::defaultFormat},
        {u"Epiphany"_s, u"Slack - Wikipedia"_s, TextFormat::defaultFormat},
        {u"firefox"_s, u"Mozilla Firefox"_s, TextFormat::defaultFormat},
        {u"Thunar"_s, u"Telegram - Thunar"_s, TextFormat::defaultFormat},

        {u"thunderbird-default"_s, u"Write: Lunch - Thunderbird"_s, TextFormat::email},
        {u"thunderbird-default"_s, u"Inbox - Mozilla Thunderbird"_s, TextFormat::defaultFormat},
        {u"evolution"_s, u"Lunch"_s, TextFormat::email},
        {u"evolution"_s, u"Inbox (3 unread) — Evolution"_s, TextFormat::defaultFormat},
    };
    for (const auto& [browser, title, format] : cases) {
        // The transcript below names nothing but the window class, so the title has to be in the
        // workspace before the context is created.
        workspace->title = title;
        const Transcript question{.text = u"Is the pool open?"_s, .target = applicationOfClass(browser)};
        EXPECT_EQ(createFormattingContext(question).appType, format) << title.toStdString();
        // Derives the second expectation from the first: a Colab page has the code format, so it
        // isn't correspondence, while a pull request has the message format, so it is. Terminal
        // and notes would also count as correspondence here, but no row has them. A new row with
        // one of these needs a change to this line.
        const bool isForSomebody = format != TextFormat::defaultFormat && format != TextFormat::code;
        EXPECT_EQ(isCorrespondence(question), isForSomebody) << title.toStdString();
    }
    // Otherwise the last title, that of a mailbox, would still be there for the next test.
    workspace->title.clear();
}

TEST_F(TargetContextTest, TypesOnlySearchesInTheMailbox)
{
    // Shared by two rows so that they differ in nothing but the title. The first two rows differ
    // in nothing but the text, so a wrong result points to one cause: the same sentence is a
    // question for the chat in the mailbox, but not in a window where a message is being written.
    const QString tellBob = u"Tell Bob that one o'clock is fine."_s;
    const std::tuple<QString, QString, bool> cases[] = {
        {u"Inbox - Mozilla Thunderbird"_s, tellBob, true},
        {u"Inbox - Mozilla Thunderbird"_s, u"Lunch on Friday"_s, false},
        {u"Write: Lunch - Thunderbird"_s, tellBob, false},
    };
    for (const auto& [title, text, isForChat] : cases) {
        workspace->title = title;
        const Transcript transcript{.text = text, .target = applicationOfClass(u"thunderbird-default"_s)};
        EXPECT_EQ(RequestClassifiers::isGeneralQuestion(transcript), isForChat) << title.toStdString();
    }
    workspace->title.clear();
}

TEST_F(TargetContextTest, ReadsFileNamesFromWindowTitles)
{
    // The file may come before or after the project and may carry marks for unsaved changes (●, *
    // or +), a path or a folder in brackets. Names without an extension (Makefile), version
    // numbers (2.0) and an ending of eleven letters (abcdefghijk) must not be taken for files.
    const struct
    {
        QString title;
        // Null where the title alone has to be enough.
        QString identifier;
        // Null if no file should be found. QString compares null and empty as equal, so editedFile
        // may return either.
        QString file;
    } cases[] = {
        {u"main.swift — MyApp"_s, {}, u"main.swift"_s},
        {u"● main.cpp - Quorin - Visual Studio Code"_s, {}, u"main.cpp"_s},
        {u"MyApp – views.py [src]"_s, u"com.jetbrains.pycharm"_s, u"views.py"_s},
        {u"single-part-title.rb"_s, u"com.jetbrains.rubymine"_s, u"single-part-title.rb"_s},
        {u"notes.txt (~/Documents) - gedit"_s, {}, u"notes.txt"_s},
        {u"rent.py * — Kate"_s, {}, u"rent.py"_s},
        {u"rent.py + (~/Documents) - GVIM"_s, {}, u"rent.py"_s},
        {u"*rent.py - /home/ada - Geany"_s, {}, u"rent.py"_s},
        {u"Makefile — MyApp"_s, {}, {}},
        {u"release 2.0 beta — App"_s, {}, {}},
        {u"file.abcdefghijk — X"_s, {}, {}},
        {{}, {}, {}},
    };
    for (const auto& [title, identifier, file] : cases)
        EXPECT_EQ(editedFile(title, identifier), file) << title.toStdString();
}

TEST_F(TargetContextTest, RecognizesProseInCodeEditors)
{
    // In these editors the file decides, not the program. CMakeLists.txt must count as code
    // although landlord.txt, with the same extension, is prose, and a document without a file name
    // is treated as prose.
    const std::pair<QString, TextFormat::Kind> cases[] = {
        {u"Untitled — KWrite"_s, TextFormat::defaultFormat},     {u"rent.py — KWrite"_s, TextFormat::code},
        {u"landlord.txt * — Kate"_s, TextFormat::defaultFormat}, {u"garden.org — Kate"_s, TextFormat::defaultFormat},
        {u"CMakeLists.txt — Kate"_s, TextFormat::code},          {u"rent.py — Kate"_s, TextFormat::code},
    };
    for (const auto& [title, format] : cases) {
        workspace->title = title;
        // Takes what follows the last space, so "landlord.txt * — Kate" gives "Kate". A new row
        // must therefore end with an editor whose class is a single word.
        const Application editor = applicationOfClass(title.section(u' ', -1));
        EXPECT_EQ(createFormattingContext(editor, {}).appType, format) << title.toStdString();
    }
    workspace->title.clear();
}

TEST_F(TargetContextTest, RecognizesCodeInTextEditors)
{
    // A file name with a code extension turns Mousepad into a code editor, but the same main.py in
    // the title of a mail program doesn't, and neither does an HTML file in a word processor. The
    // first row spells out std::tuple to give the list its element type, to which the other rows
    // are converted.
    for (const auto& [name, title, hasCode] : {std::tuple(u"Mousepad"_s, u"main.py - Mousepad"_s, true),
                                               {u"Mousepad"_s, u"plan.md - Mousepad"_s, false},
                                               {u"Mousepad"_s, u"plan.txt - Mousepad"_s, false},
                                               {u"libreoffice-writer"_s, u"plan.html — LibreOffice Writer"_s, false},
                                               {u"thunderbird"_s, u"main.py - Mozilla Thunderbird"_s, false}}) {
        workspace->title = title;
        EXPECT_EQ(isCode(applicationOfClass(name)), hasCode) << title.toStdString();
    }
}

TEST_F(TargetContextTest, RecognizesProseAndCodeInTerminalEditors)
{
    // The test runs a real editor. On Debian and its relatives this path leads to the editor that
    // the system is set to use.
    if (!QFile::exists(u"/usr/bin/editor"_s))
        GTEST_SKIP() << "no text editor is installed";
    // COMMIT_EDITMSG has no extension, yet it must be recognized as prose.
    const std::pair<QString, TextFormat::Kind> cases[] = {
        {u"letter.txt"_s, TextFormat::defaultFormat},
        {u"COMMIT_EDITMSG"_s, TextFormat::defaultFormat},
        {u"a.py"_s, TextFormat::code},
    };
    for (const auto& [file, format] : cases) {
        QProcess terminal;
        terminal.setWorkingDirectory(QDir::homePath()); // some editors save unfinished text there when they're ended
        // An editor needs a terminal, but QProcess offers just pipes, so script runs it in a
        // pseudo-terminal and throws the recording away. TERM is set because the tests may run
        // without one. The file name becomes part of a shell command, so names in the table must
        // not contain spaces.
        terminal.start(u"script"_s, {u"-qfc"_s, u"TERM=xterm editor "_s + file, u"/dev/null"_s});
        // Before the process has started, processId() would be 0.
        ASSERT_TRUE(terminal.waitForStarted());
        // The id is that of script, and the editor runs below it, so the file has to be found by
        // way of the terminal's child processes.
        const Application application{.kind = ApplicationKind::terminal, .processId = terminal.processId()};
        // The editor starts a little later than script, so the context is created anew until it
        // has the expected format.
        EXPECT_TRUE(waitUntil([&] { return createFormattingContext(application, {}).appType == format; }))
            << file.toStdString();
        terminal.kill();
        // kill() returns at once. Waiting makes sure that the process has ended before its
        // QProcess is destroyed and the next one starts.
        terminal.waitForFinished();
    }
}

TEST_F(TargetContextTest, UsesToneAndFormalityFromSettings)
{
    // The settings are shared by the whole process and are read when the context is created, so
    // they have to be set first. Level 2 must become formal and the stored name "Concise" the
    // matching enumerator.
    Settings& settings = Settings::shared();
    settings.formalityLevel.set(2);
    settings.toneStyle.set(u"Concise"_s);
    const FormattingContext context = createFormattingContext({}, {});
    EXPECT_EQ(context.formalityLevel, FormalityLevel::formal);
    EXPECT_EQ(context.toneStyle, ToneStyle::concise);
}

TEST_F(TargetContextTest, UsesTheRecognizerLanguageOnlyForSpeech)
{
    Settings::shared().useEnglishSpeechRecognition.set(true);
    // The source is left at its default, which has to behave like speech: the setting then makes
    // the language English although the words are German.
    Transcript transcript{.text = u"Guten Morgen, wie geht es dir?"_s};
    EXPECT_EQ(createFormattingContext(transcript).detectedInputLanguage, u"English"_s);
    // The same words, now typed, didn't pass through the recognizer, so the language has to come
    // from the text.
    transcript.source = Transcript::Source::typed;
    EXPECT_EQ(createFormattingContext(transcript).detectedInputLanguage, u"German"_s);
}
