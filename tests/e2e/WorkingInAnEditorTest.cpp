/*
 * Runs quick actions and a typed command on an editor that belongs to the test's own process.
 * SetUp() prepares the scripted model, the tray, the program, and the editor, in this order. The
 * tests then check what the model was asked, and whether the result is shown, replaces the text,
 * or becomes a file.
 */
#include "base/Files.h"
#include "e2e/CodeEditor.h"
#include "e2e/Tray.h"
#include "e2e/User.h"
#include "platform/Workspace.h"
#include "support/Fingers.h"
#include "support/HttpServer.h"

/// Quick actions in a real editor window, whose title has the name of the project.
class WorkingInAnEditorTest : public testing::Test
{
protected:
    void SetUp() override
    {
        model.answer("/api/tags", R"({"models": [{"name": "llama3.2"}]})");
        // All tests get this one answer, so they differ only in what the program does with it.
        model.answer("/api/generate", R"({"response": "New words.", "done": true})");
        quorin.useOllama(model.url());
        ASSERT_TRUE(tray.open());
        quorin.start();
        // It asks for the model once it's running.
        ASSERT_TRUE(model.waitForRequests(1));
        ASSERT_TRUE(waitUntil([this] { return (icon = Tray::findIcon()).has_value(); }));
        // Opened last, so that it's the window the user is working in when an action starts.
        ASSERT_TRUE(editor.open(u"Code"_s));
    }

    static Application front() { return Workspace::shared().frontmostApplication().value_or(Application()); }
    static void type(const QString& keys) { output(u"xdotool"_s, {u"type"_s, keys}); }

    /// Waits until the action's own window has the keyboard. Until then, it doesn't read Quorin's windows: that would
    /// block this process while Quorin asks it for the selected text.
    void clickQuickAction(const QString& title)
    {
        const auto isQuorin = [this](const Application& front) { return front.processId == quorin.processId(); };
        click(*icon);
        ASSERT_TRUE(waitUntil([&] { return isQuorin(front()); }));
        // The settings and the action's window belong to the same process, so only the window's ID
        // can tell them apart.
        const quint32 settings = front().window;
        ASSERT_TRUE(user.click(title));
        ASSERT_TRUE(waitUntil([&] {
            const Application now = front();
            return isQuorin(now) && now.window != settings;
        }));
    }

    Tray tray;
    std::optional<QPoint> icon;
    HttpServer model;
    Program quorin;
    User user{quorin};
    CodeEditor editor{u"x = 1"_s, u"main.py - ~/shop"_s};
};

TEST_F(WorkingInAnEditorTest, FixCodeShowsASuggestion)
{
    ASSERT_NO_FATAL_FAILURE(clickQuickAction(u"Fix Code"_s));
    ASSERT_TRUE(user.sees(u"New words."_s));
    // The body is JSON, so a line break in the prompt appears as a backslash and an n, which the
    // raw string matches literally.
    EXPECT_TRUE(model.requests().back().body.contains(R"(follow best practices:\n\n```\nx = 1\n```)"));
    // This action only suggests, so the text must stay as it was.
    EXPECT_EQ(editor.toPlainText(), u"x = 1"_s);
}

TEST_F(WorkingInAnEditorTest, TranslateReplacesTheSelection)
{
    ASSERT_NO_FATAL_FAILURE(clickQuickAction(u"Translate"_s));
    ASSERT_TRUE(user.sees(u"Enter the target language"_s));
    type(u"French\r"_s);
    EXPECT_TRUE(waitUntil([this] { return editor.toPlainText() == u"New words."; }));
}

TEST_F(WorkingInAnEditorTest, DoesNotOverwriteAReadme)
{
    // The folder that the editor's title calls `~/shop`. Its README.md already exists, so the new
    // text has to go to the next name, README_1.md.
    const QString project = quorin.home() + u"/shop/"_s;
    writeFile(project + u"README.md"_s, "Mine");
    Fingers fingers;
    fingers.press({"Control_R", "Control_L"});
    fingers.release();
    ASSERT_TRUE(waitUntil([] { return Workspace::shared().windowTitle(front()) == u"Type a Command"; }));
    type(u"write a readme\r"_s);
    ASSERT_TRUE(user.sees(u"Successfully created README_1.md"_s));
    // The model's answer has no line break at its end; the file gets one.
    EXPECT_EQ(readFile(project + u"README_1.md"_s), "New words.\n");
    EXPECT_EQ(readFile(project + u"README.md"_s), "Mine");
}
