/*
 * Checks which copied texts get into the clipboard history and which are kept out, such as
 * passwords and the program's own pastes. The monitor watches a scripted pasteboard, classifies
 * each text on a worker thread and adds it to the store inherited from History. The scripted
 * workspace supplies the application and window title a text comes from. Pasteboard, workspace and
 * settings are shared by the tests, so whatever a test changes has to be reset by it or by SetUp.
 */
#include "clipboard/ClipboardMonitor.h"

#include "base/Files.h"
#include "clipboard/History.h"
#include "config/Settings.h"
#include "dictation/SelectedText.h"
#include "dictation/TextDelivery.h"
#include "platform/KnownApplications.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedPasteboard.h"
#include "support/ScriptedWorkspace.h"
#include "ui/controls/CopyButton.h"

#include <gtest/gtest.h>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

class ClipboardMonitorTest : public testing::Test, public History
{
protected:
    static void SetUpTestSuite()
    {
        install<SecretStore, ScriptedSecretStore>();
        pasteboard = install<Pasteboard, ScriptedPasteboard>();
        workspace = install<Workspace, ScriptedWorkspace>();
    }

    void SetUp() override
    {
        // High enough that no test reaches it by accident, and set again here because some tests
        // lower it.
        Settings::shared().clipboardMaxItems.set(1000);
        // The blank entry must not match applications, and the other one must match KeePassXC
        // despite its spaces and lower case.
        Settings::shared().clipboardExcludedApps.set(u" , keepassxc "_s);
        workspace->frontmost = editor;
        monitor.followSettings();
    }

    /// Waits until the copied text is classified and the monitor has the result.
    static void settle()
    {
        workers().waitForDone();
        // A further job's result arrives after those already posted, so the monitor has handled
        // them when this returns.
        await(onWorker([] {}));
    }

    static void copy(const QStringList& texts)
    {
        for (const QString& text : texts) {
            // Each text is settled before the next one, otherwise a quick second change could
            // overtake the first.
            pasteboard->change(ScriptedPasteboard::ofText(text));
            settle();
        }
    }

    static inline ScriptedPasteboard* pasteboard;
    static inline ScriptedWorkspace* workspace;
    const Application editor{.name = u"Editor"_s, .bundleIdentifier = u"org.editor"_s};
    // The store belongs to a base class, so it exists before the monitor and outlives it.
    ClipboardMonitor monitor{store};
};

TEST_F(ClipboardMonitorTest, RecordsNewTextsWithTheirSource)
{
    // The second a repeats the newest entry and the blank text has no content, so both are
    // skipped. The later a is recorded again because b came in between.
    copy({u"a"_s, u"a"_s, u" \n"_s, u"b"_s, u"a"_s, u" a == b;\n"_s});
    ASSERT_EQ(stored(), " a == b;\n|a|b|a");
    const ClipboardItem item = store.records().first();
    EXPECT_EQ(item.contentType, ClipboardContentType::code);
    EXPECT_EQ(item.sourceAppName, editor.name);
    EXPECT_EQ(item.sourceAppBundleId, editor.bundleIdentifier);
}

TEST_F(ClipboardMonitorTest, RecordsDictationLikeCopiedText)
{
    monitor.recordDictation(u"see you at eight"_s, editor);
    monitor.recordDictation(u"my password"_s, Application{.name = u"KeePassXC"_s});
    Settings::shared().clipboardHistoryEnabled.set(false);
    monitor.recordDictation(u"see you at nine"_s, editor);
    // The setting is shared and SetUp doesn't restore it.
    Settings::shared().clipboardHistoryEnabled.set(true);
    EXPECT_EQ(stored(), "see you at eight");
}

TEST_F(ClipboardMonitorTest, RecordsAnswersWithoutASource)
{
    monitor.recordAnswer(u"my password"_s, Application{.name = u"KeePassXC"_s});
    monitor.recordAnswer(u"Dear Anna,"_s, editor);
    ASSERT_EQ(stored(), "Dear Anna,");
    EXPECT_EQ(store.records().first().sourceAppBundleId, QString()) << "the greeting would count as the user's";
}

TEST_F(ClipboardMonitorTest, RecordsReplacedTextWithoutSecrets)
{
    Selection marked(u"from a private window"_s);
    // A selection marked as secret is left out although its words look harmless and its
    // application is allowed.
    marked.isSecret = true;
    await(monitor.recordReplaced(u"See you at eight."_s, editor));
    await(monitor.recordReplaced(marked, editor));
    await(monitor.recordReplaced(u"My password is Tr0ub4dor&3x"_s, editor));
    await(monitor.recordReplaced(u"my notes"_s, Application{.name = u"KeePassXC"_s}));
    EXPECT_EQ(stored(), "See you at eight.");
}

TEST_F(ClipboardMonitorTest, SkipsDuplicatesOfUnpinnedEntries)
{
    const ClipboardItem newest = add(u"a"_s);
    add(u"pinned"_s, true);
    // The pinned entry is newer, but a is still the newest unpinned one, so copying it again adds
    // nothing.
    copy({u"a"_s});
    EXPECT_EQ(stored(), "pinned|a");
    store.remove(newest.id);
    // A pinned entry doesn't count as a duplicate, so its text is recorded a second time.
    copy({u"a"_s, u"pinned"_s});
    EXPECT_EQ(stored(), "pinned|a|pinned");
}

TEST_F(ClipboardMonitorTest, NeverRecordsPasswords)
{
    workspace->frontmost = Application{.name = u"KeePassXC"_s};
    pasteboard->change(ScriptedPasteboard::ofText(u"hunter2"_s));
    // The window changes before the text is classified. The source must be the application that
    // was in front at the time of the copy.
    workspace->frontmost = editor;
    settle();
    copy({u"hunter2"_s}); // as if a clipboard manager copied it, too

    workspace->frontmost = Application{.name = u"Passwords and Keys"_s, .kind = ApplicationKind::passwords};
    copy({u"unmarked"_s});

    workspace->frontmost = Application{.name = u"Chromium"_s, .nativeIdentifier = u"Chromium"_s};
    // Covers several languages and titles with an invisible soft hyphen or a zero-width non-joiner
    // inside the word. Each title is also the copied text, so a wrongly recorded one can be
    // recognized in the failure.
    for (const QString& title : {u"Password Manager - Chromium"_s, u"Passwort\u00ADmanager - Chromium"_s,
                                 u"Gestor de contraseñas de Google - Google Chrome"_s, u"పాస్\u200Cవర్డ్ మేనేజర్ - Chromium"_s,
                                 u"Gestor de contrasenyes: Chromium"_s, u"Vaults | Bitwarden Web vault - Chromium"_s}) {
        workspace->title = title;
        copy({title});
    }
    // The WebBrowser category is what identifies Falkon as a browser, so that its window titles
    // are examined.
    writeFile(QStandardPaths::writableLocation(QStandardPaths::ApplicationsLocation) + u"/org.kde.falkon.desktop"_s,
              "[Desktop Entry]\nCategories=Network;WebBrowser;\n");
    workspace->frontmost = Application{.name = u"Falkon"_s, .nativeIdentifier = u"Falkon"_s};
    workspace->title = u"Vaults | Bitwarden Web vault - Falkon"_s;
    copy({u"from a vault in Falkon"_s});
    // Titles that merely mention password managers must not stop the recording.
    workspace->title = u"The best password manager - Chromium"_s;
    copy({u"from a page about them"_s});
    workspace->title = u"Bitwarden or 1Password? - The Daily - Chromium"_s;
    copy({u"from an article"_s});
    workspace->frontmost = editor;

    pasteboard->isSecret = true;
    copy({u"marked"_s});
    pasteboard->isSecret = false;
    copy({u"plain"_s});
    EXPECT_EQ(stored(), "plain|from an article|from a page about them");
}

TEST_F(ClipboardMonitorTest, RecognizesPasswordsFromWindowsWithOtherThings)
{
    writeFile(QStandardPaths::writableLocation(QStandardPaths::ApplicationsLocation) + u"/org.gnome.Settings.desktop"_s,
              "[Desktop Entry]\nCategories=GNOME;GTK;Settings;\n");
    // In the mail program, a password-like text is kept out only if it was copied without a
    // selection, as by a menu command. In the system settings it is kept out even when selected.
    // Addresses, links and version names are recorded in both.
    const struct
    {
        QString windowClass;
        QString text;
        bool isUnselected;
        bool isRecorded;
    } cases[] = {
        {u"thunderbird-default"_s, u"sunflower12"_s, true, false}, // "Copy Password"
        {u"thunderbird-default"_s, u"anna85@web.example"_s, true, true},
        {u"thunderbird-default"_s, u"https://web.example/1"_s, true, true},
        {u"thunderbird-default"_s, u"ABC-1234x"_s, false, true},
        {u"gnome-control-center"_s, u"moonlight34"_s, false, false},
        {u"gnome-control-center"_s, u"Debian 12"_s, false, true},
        {u"gnome-control-center"_s, u"192.168.1.5"_s, false, true},
    };
    for (const auto& [windowClass, text, isUnselected, isRecorded] : cases) {
        workspace->frontmost = applicationOfClass(windowClass);
        pasteboard->isUnselected = isUnselected;
        copy({text});
        // Records of earlier cases remain, so only the newest one tells whether this text was
        // added.
        EXPECT_EQ(!store.records().isEmpty() && store.records().first().content == text, isRecorded)
            << text.toStdString();
    }
    pasteboard->isUnselected = false;
}

TEST_F(ClipboardMonitorTest, NeverRecordsTextFromBrowserExtensions)
{
    // The page that a text was copied from decides here, as the words themselves don't look like a
    // password.
    pasteboard->page = u"chrome-extension://nngceckbapebfimnlniiiahkandclblb/popup/index.html"_s;
    copy({u"obvious camel paints windows"_s});
    pasteboard->page = u"https://shop.example/"_s;
    copy({u"from a page"_s});
    EXPECT_EQ(stored(), "from a page");
    pasteboard->page.clear();
}

TEST_F(ClipboardMonitorTest, IgnoresTextQuorinPastesOrCaptures)
{
    await(TextDelivery::shared().pasteWithKeys(u"dictated"_s, {.target = editor}));
    pasteboard->selected = ScriptedPasteboard::ofText(u"selected"_s);
    ASSERT_EQ(await(captureSelectedText(editor)).text, u"selected"_s);
    settle();
    // The program's own copy button is a deliberate copy, so unlike the paste and the capture
    // before it, it is recorded.
    CopyButton(u"answer"_s).click();
    settle();
    EXPECT_EQ(stored(), "answer");
}

TEST_F(ClipboardMonitorTest, DoesNotRecordRestoredText)
{
    copy({u"address"_s});
    monitor.recordDictation(u"see you"_s, editor);
    ASSERT_TRUE(await(TextDelivery::shared().pasteResult({.target = editor}, u"See you."_s)));
    // Pasting borrows the clipboard and puts the old text back afterwards. By then "see you" is
    // the newest entry, so the check for duplicates alone wouldn't keep "address" from being added
    // again.
    EXPECT_TRUE(waitUntil([] { return await(pasteboard->text()) == u"address"_s; }));
    settle();
    EXPECT_EQ(stored(), "see you|address");
}

TEST_F(ClipboardMonitorTest, TreatsAZeroLimitAsUnlimited)
{
    Settings::shared().clipboardMaxItems.set(0);
    copy({u"a"_s, u"b"_s, u"c"_s});
    EXPECT_EQ(stored(), "c|b|a");
    Settings::shared().clipboardMaxItems.set(2);
    // The new limit takes effect with the next copy: d and c stay, b and a go.
    copy({u"d"_s});
    EXPECT_EQ(stored(), "d|c");
}

TEST_F(ClipboardMonitorTest, StopsRecordingImmediately)
{
    Settings::shared().clipboardHistoryEnabled.set(true);
    // Not settled on purpose, so the text may still be in classification when the history is
    // switched off. Its result must then be dropped.
    pasteboard->change(ScriptedPasteboard::ofText(u"under way"_s));
    Settings::shared().clipboardHistoryEnabled.set(false);
    copy({u"meanwhile"_s});
    // Switching the history on again must not pick up what was copied in the meantime.
    Settings::shared().clipboardHistoryEnabled.set(true);
    copy({u"after"_s});
    EXPECT_EQ(stored(), "after");
}
