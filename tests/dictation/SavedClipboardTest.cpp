/*
 * Pastes dictated text with scripted replacements for the clipboard, keys and desktop, and checks
 * when the earlier clipboard contents return. A test sets the clipboard, dictates, possibly
 * interferes, and then waits for the contents that remain. The scripted objects are installed once
 * for the whole suite, so their state carries over: every test starts by setting the clipboard,
 * and switches that it flips are flipped back.
 */
#include "dictation/SavedClipboard.h"

#include "dictation/SelectedText.h"
#include "dictation/TextDelivery.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedKeyWatcher.h"
#include "support/ScriptedPasteboard.h"
#include "support/ScriptedPointerWatcher.h"
#include "support/ScriptedSecretStore.h"
#include "support/ScriptedSessionLock.h"
#include "support/ScriptedWorkspace.h"
#include "support/ShownAlert.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

class SavedClipboardTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        install<SecretStore, ScriptedSecretStore>();
        keys = install<KeyWatcher, ScriptedKeyWatcher>();
        install<PointerWatcher, ScriptedPointerWatcher>();
        install<SessionLock, ScriptedSessionLock>();
        install<Workspace, ScriptedWorkspace>();
        pasteboard = install<Pasteboard, ScriptedPasteboard>();
    }

    static bool dictate(const QString& text)
    {
        // The result is false if the paste was refused or remained uncertain, so tests of ordinary
        // pastes assert it before they look at the clipboard.
        return await(TextDelivery::shared().pasteResult({.target = Application()}, text));
    }
    /// Whether the clipboard soon has these contents, and keeps them.
    static bool holds(const Pasteboard::Contents& contents)
    {
        // Reaching the contents isn't enough: when the dictated text is expected, it is already
        // there right after the paste, and only the second wait notices a restore that comes
        // later.
        return waitUntil([&] { return pasteboard->clipboard == contents; }) &&
               staysSo([&] { return pasteboard->clipboard == contents; }, 700ms);
    }

    static inline ScriptedKeyWatcher* keys;
    static inline ScriptedPasteboard* pasteboard;
    // Two formats, so that a restore which brings back only the text doesn't compare equal.
    const Pasteboard::Contents picture{{u"image/png"_s, "\x89PNG"}, {u"text/plain"_s, "Our garden"}};
    const Pasteboard::Contents dictated = Pasteboard::ofText(u"See you soon"_s);
};

TEST_F(SavedClipboardTest, RestoresTheClipboardUnlessItChanged)
{
    // The second format marks the text as a password for clipboard managers. Such contents aren't
    // put back, so its row ends with the dictated text, as does the row with an empty clipboard.
    const Pasteboard::Contents password{{u"text/plain"_s, "hunter2"}, {u"x-kde-passwordManagerHint"_s, "secret"}};
    const Pasteboard::Contents other = Pasteboard::ofText(u"other"_s);
    // What happens between the paste and the moment when the clipboard would be restored.
    enum class Then { nothing, otherCopy, clipboardManager, dictation, reading, readingNothing, choice };
    const struct
    {
        Pasteboard::Contents copied;
        Then then;
        Pasteboard::Contents left;
    } cases[] = {
        {picture, Then::nothing, picture},
        {password, Then::nothing, dictated},
        {{}, Then::nothing, dictated},
        {picture, Then::otherCopy, other},
        {picture, Then::clipboardManager, picture},
        {picture, Then::dictation, picture},
        {picture, Then::reading, picture},
        {picture, Then::readingNothing, picture},
        {picture, Then::choice, other},
    };
    for (const auto& [copied, then, left] : cases) {
        pasteboard->change(copied);
        ASSERT_TRUE(dictate(u"See you soon"_s));
        EXPECT_EQ(pasteboard->clipboard, dictated);
        if (then == Then::otherCopy) {
            pasteboard->change(other);
        } else if (then == Then::clipboardManager) {
            // Setting the very contents that were just pasted must not count as a new copy by the
            // user, so the picture still returns.
            pasteboard->change(dictated);
        } else if (then == Then::dictation) {
            // The clipboard holds the first dictation at this point. The picture must return after
            // the second one, not "See you soon".
            ASSERT_TRUE(dictate(u"Best, Tim"_s));
        } else if (then == Then::reading) {
            pasteboard->selected = other;
            EXPECT_EQ(await(captureSelectedText({})).text, u"other"_s);
            pasteboard->selected.clear();
        } else if (then == Then::readingNothing) {
            // With nothing selected, the result must be empty and not the dictated text that is
            // still on the clipboard.
            EXPECT_EQ(await(captureSelectedText({})).text, QString());
        } else if (then == Then::choice) {
            // Unlike a dictation, text pasted this way is expected to stay on the clipboard.
            EXPECT_TRUE(await(TextDelivery::shared().pasteWithKeys(u"other"_s, {})));
        }
        EXPECT_TRUE(holds(left)) << int(then);
    }
}

TEST_F(SavedClipboardTest, WaitsForSlowApplications)
{
    pasteboard->change(picture);
    ASSERT_TRUE(dictate(u"See you soon"_s));
    // Pretends that the application read the clipboard once more, 200 ms after its last read. The
    // restore must then wait a full second from that later read.
    pasteboard->lastReadTime += 200ms;
    const auto again = pasteboard->lastReadTime;
    ASSERT_TRUE(waitUntil([&] { return pasteboard->clipboard == picture; }));
    EXPECT_GE(std::chrono::steady_clock::now(), again + 1s) << "a slow application needs more time";
}

TEST_F(SavedClipboardTest, RestoresTheClipboardForASecondPaste)
{
    pasteboard->change(picture);
    ASSERT_TRUE(dictate(u"See you soon"_s));
    // The pause has to end before the restore, so that the user's own paste finds the dictated
    // text still in place.
    await(sleepFor(200ms));
    const auto pasted = std::chrono::steady_clock::now();
    Q_EMIT KeyWatcher::shared().pastePressed();
    // Lets whatever reacts to the key press run first; a restore done right there would show in
    // the next line.
    turnEventLoop();
    EXPECT_EQ(pasteboard->clipboard, dictated) << "some programs can't paste while the clipboard changes";
    pasteboard->lastReadTime = pasted + 10ms; // the user's own paste doesn't mean that the program is slow
    ASSERT_TRUE(waitUntil([&] { return pasteboard->clipboard == picture; }));
    EXPECT_LT(std::chrono::steady_clock::now(), pasted + 1s);
}

TEST_F(SavedClipboardTest, LeavesUnpastedTextOnTheClipboard)
{
    pasteboard->change(picture);
    // Whether the text arrived is unknown here, and further down the paste is refused. In both
    // cases the dictated text stays available for pasting by hand instead of giving way to the
    // picture.
    pasteboard->isUncertain = true;
    EXPECT_FALSE(dictate(u"See you soon"_s));
    EXPECT_TRUE(holds(dictated));
    EXPECT_FALSE(shownAlert());
    pasteboard->isUncertain = false;
    pasteboard->acceptsPastes = false;
    EXPECT_FALSE(dictate(u"See you soon"_s));
    EXPECT_TRUE(holds(dictated));
    pasteboard->acceptsPastes = true;
}

TEST_F(SavedClipboardTest, DoesNotWaitForHungApplications)
{
    pasteboard->change(picture);
    pasteboard->isCopySourceBusy = true;
    EXPECT_EQ(await(captureSelectedText({})).text, QString());
    pasteboard->isCopySourceBusy = false; // otherwise, asking again would take seconds
    // The picture could be read again by now. That the dictated text stays shows that the failed
    // attempt is remembered for these contents, which leaves nothing to restore.
    ASSERT_TRUE(dictate(u"See you soon"_s));
    EXPECT_TRUE(holds(dictated)) << "Quorin asked the hung application again";
}
