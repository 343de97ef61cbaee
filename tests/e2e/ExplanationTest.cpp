/*
 * Selects code in a window that passes for an editor, asks for an explanation by command and
 * follows up by typing and by voice. The requests show what the model was told, and the window
 * shows what the user gets.
 */
#include "e2e/CodeEditor.h"
#include "e2e/Dictating.h"

class ExplanationTest : public Dictating
{
protected:
    static void type(const QString& keys) { output(u"xdotool"_s, {u"type"_s, keys}); }

    static void waitForKeyboardIn(const QString& title)
    {
        frontmost([&](const Application& front) { return Workspace::shared().windowTitle(front) == title; });
    }

    // Looks at the latest request only, so it has to be called before another one can follow.
    bool receives(const QByteArray& text) const
    {
        return waitUntil([&] { return model.requests().back().body.contains(text); });
    }
};

TEST_F(ExplanationTest, ExplainsCodeAndAnswersFollowUps)
{
    sentence = "It sets x.";
    // Comes after the fixture's answer: the first request gets the sentence, and the later ones
    // get this changed code.
    model.answer("/api/generate", R"({"response": "Renamed.\n```\ncount = 1\n```", "done": true})");

    CodeEditor editor(u"x = 1"_s, u"main.py"_s);
    ASSERT_TRUE(editor.open(u"Geany"_s));

    fingers.press({"Control_R", "Control_L"});
    fingers.release();
    waitForKeyboardIn(u"Type a Command"_s);
    type(u"explain this\r"_s);
    EXPECT_TRUE(receives(R"(Selected content:\n```\nx = 1\n```)"));
    waitForKeyboardIn(u"Code Explanation"_s);
    EXPECT_TRUE(user.sees(u"Selected Code"_s));
    EXPECT_TRUE(user.sees(u"It sets x."_s));

    type(u"Rename x\r"_s);
    ASSERT_TRUE(user.sees(u"Modified Code"_s));

    ASSERT_TRUE(user.click(u"Voice Input"_s));
    ASSERT_TRUE(waitUntil(isRecording));
    await(playVoice());
    EXPECT_TRUE(user.sees(u"Q: Go forward 10 meters."_s));
    // The spoken question has to refer to the changed code, "count = 1", and not to the original
    // selection. The editor itself stays as it was.
    EXPECT_TRUE(model.requests().back().body.contains(R"(count = 1\n```\n\nQuestion: Go forward 10 meters)"));
    EXPECT_FALSE(isRecording());
    EXPECT_EQ(editor.toPlainText(), u"x = 1"_s);
}
