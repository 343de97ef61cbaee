#include "e2e/User.h"
#include "platform/Workspace.h"
#include "support/Await.h"
#include "support/Fingers.h"
#include "support/HttpServer.h"

#include <QPlainTextEdit>
#include <QThread>

using namespace Qt::StringLiterals;

/// The two chords that open a panel, used in a real text field in which "old words" is selected.
class PanelsTest : public testing::Test
{
protected:
    void SetUp() override
    {
        model.answer("/api/tags", R"({"models": [{"name": "llama3.2"}]})");
        model.answer("/api/generate", R"({"response": "New words.", "done": true})");
        quorin.useOllama(model.url());
        quorin.start();
        // It asks for the model once it's running.
        ASSERT_TRUE(model.waitForRequests(1));
        field.find(u"old words"_s);
        field.show();
    }

    /// Waits until the panel has the keyboard. For the given number of seconds, the field is too busy to answer.
    void pressChord(const char* key, const QString& title, int busySeconds = 0)
    {
        // After its text has been pasted, a panel stays for a moment, and chords don't work until it's gone.
        const QStringList search{u"search"_s, u"--onlyvisible"_s, u"--name"_s, u"^Type a Command$|"_s + title};
        ASSERT_TRUE(waitUntil([&] { return output(u"xdotool"_s, search).isEmpty(); }));
        ASSERT_TRUE(waitUntil([&] { return front().window == field.winId() && field.isActiveWindow(); }));
        fingers.press({"Control_R", key});
        fingers.release();
        QThread::sleep(busySeconds);
        ASSERT_TRUE(waitUntil([&] { return Workspace::shared().windowTitle(front()).startsWith(title); }));
    }

    static Application front() { return Workspace::shared().frontmostApplication().value_or(Application()); }
    static void type(const QString& keys) { output(u"xdotool"_s, {u"type"_s, keys}); }
    /// Uses real keys instead of xdotool, because Quorin may still be pressing its own, and would release xdotool's
    /// Shift key.
    void typeExclamationMark()
    {
        fingers.press({"Shift_L", "1"});
        fingers.release();
    }
    bool holds(const QString& text) const
    {
        return waitUntil([&] { return field.toPlainText() == text; });
    }

    HttpServer model;
    Program quorin;
    User user{quorin};
    Fingers fingers;
    QPlainTextEdit field{u"[old words]"_s};
};

TEST_F(PanelsTest, RewritesOnceEvenInABusyEditor)
{
    pressChord("Alt_L", u"Rewrite as"_s, 2);
    fingers.tap("Escape");
    pressChord("Alt_L", u"Rewrite as"_s);
    ASSERT_TRUE(user.click(u"Concise"_s));
    EXPECT_TRUE(holds(u"[New words.]"_s)) << field.toPlainText().toStdString();
    EXPECT_TRUE(model.requests().back().body.contains(R"(Text to rewrite:\nold words\n)"));
    // The field has the keyboard again, and a second paste would have arrived before this.
    typeExclamationMark();
    EXPECT_TRUE(holds(u"[New words.!]"_s)) << field.toPlainText().toStdString();
}

TEST_F(PanelsTest, PastesSentencesAndOpensQuestionsInChat)
{
    field.moveCursor(QTextCursor::End);
    pressChord("Control_L", u"Type a Command"_s);
    type(u"new words\r"_s);
    EXPECT_TRUE(holds(u"[old words]New words."_s)) << field.toPlainText().toStdString();

    pressChord("Control_L", u"Type a Command"_s);
    type(u"What is the capital of France?\r"_s);
    EXPECT_TRUE(user.sees(u"New words."_s));
    EXPECT_EQ(field.toPlainText(), u"[old words]New words."_s);
}

TEST_F(PanelsTest, TargetsTheFieldBehindQuorinsWindows)
{
    const auto chord = [&](std::initializer_list<const char*> keys, const QString& title) {
        fingers.press(keys);
        fingers.release();
        return waitUntil([&] { return Workspace::shared().windowTitle(front()).startsWith(title); });
    };
    pressChord("Control_L", u"Type a Command"_s);
    ASSERT_TRUE(chord({"Super_L", "Shift_L", "v"}, u"Clipboard History"_s));
    ASSERT_TRUE(chord({"Control_R", "Alt_L"}, u"Rewrite as"_s)); // it only opens if text is selected
    fingers.tap("Escape");
    ASSERT_TRUE(waitUntil([&] { return front().window == field.winId(); }));

    ASSERT_TRUE(user.openSettings(u"Clipboard"_s));
    ASSERT_TRUE(chord({"Super_L", "Shift_L", "v"}, u"Clipboard History"_s));
    ASSERT_TRUE(chord({"Control_R", "Control_L"}, u"Type a Command"_s));
    type(u"make it shorter\r"_s);
    EXPECT_TRUE(holds(u"[New words.]"_s)) << field.toPlainText().toStdString();
}

TEST_F(PanelsTest, StarterCommandsReplaceTheSelectionOnce)
{
    pressChord("Control_L", u"Type a Command"_s);
    type(u"fix grammar\r"_s);
    EXPECT_TRUE(holds(u"[New words.]"_s)) << field.toPlainText().toStdString();
    EXPECT_TRUE(model.requests().back().body.contains(R"(the corrected text alone.\n\nold words)"));
    typeExclamationMark();
    EXPECT_TRUE(holds(u"[New words.!]"_s)) << field.toPlainText().toStdString();
}

TEST_F(PanelsTest, ShowsSummariesInAWindow)
{
    pressChord("Control_L", u"Type a Command"_s);
    type(u"Summarize this\r"_s);
    EXPECT_TRUE(user.sees(u"Summary"_s));
    EXPECT_TRUE(user.sees(u"New words."_s));
    EXPECT_EQ(field.toPlainText(), u"[old words]"_s);
}
