/*
 * Goes through the script wizard with real keys and clicks while a scripted model server answers,
 * then runs the script that comes out. Both tests call start() to launch the program and open its
 * quick actions from the tray. One enters the wizard from there, the other through a typed
 * command, and from the notice on, they share orderAndRun().
 */
#include "e2e/Tray.h"
#include "e2e/User.h"
#include "platform/Workspace.h"
#include "support/Await.h"
#include "support/Fingers.h"
#include "support/ScriptWriter.h"

using namespace Qt::StringLiterals;

/// A new user who hasn't chosen a model, with Ollama running.
class WizardTest : public testing::Test
{
protected:
    // The server's address has to be in the settings before the program launches, and the tray is
    // opened first so that there's a place for the icon.
    void start(const ScriptWriter& ollama)
    {
        quorin.writeSettings({{u"ollamaBaseURL"_s, ollama.server.url()}});
        ASSERT_TRUE(tray.open());
        quorin.start();
        std::optional<QPoint> icon;
        ASSERT_TRUE(waitUntil([&] { return (icon = Tray::findIcon()).has_value(); }));
        click(*icon);
        ASSERT_TRUE(user.click(u"Quick Actions"_s));
    }

    static bool isInFront(const QString& title)
    {
        return waitUntil([&] {
            const Application front = Workspace::shared().frontmostApplication().value_or(Application());
            return Workspace::shared().windowTitle(front).startsWith(title);
        });
    }
    static void type(const QString& keys) { output(u"xdotool"_s, {u"type"_s, keys}); }

    /// Continues from the notice, and types these keys on the first page.
    void orderAndRun(const QString& firstPage)
    {
        ASSERT_TRUE(user.click(u"I Understand"_s));
        ASSERT_TRUE(isInFront(u"Create Script"_s));
        // With `greet\r`, this types greet, Enter, Enter, the folder, Enter. The folder has a
        // space in its name, so such paths are covered too, and `~` must become the program's
        // home.
        type(firstPage + u"\r~/my scripts\r"_s);
        ASSERT_TRUE(user.sees(u"Output: %1/my scripts/greet.sh"_s.arg(quorin.home())));
        // Enter doesn't do anything until the page shows its model.
        const QString script = quorin.home() + u"/my scripts/greet.sh"_s;
        ASSERT_TRUE(user.sees(u"installed"_s));
        type(u"\r"_s);
        ASSERT_TRUE(user.sees(u"Your Script Is Ready"_s));
        EXPECT_EQ(output(script, {u"Ada"_s}), u"Hello, Ada"_s);
    }

    Program quorin;
    User user{quorin};
    Tray tray;
    Fingers fingers;
};

TEST_F(WizardTest, CreatesAWorkingScriptByKeyboard)
{
    const ScriptWriter ollama({u"good:installed"_s});
    start(ollama);
    ASSERT_TRUE(user.click(u"Create Script"_s));
    orderAndRun(u"greet\tGreet each argument\t\r"_s);
}

TEST_F(WizardTest, CreatesAndRepairsARequestedScript)
{
    const ScriptWriter ollama({u"sloppy:installed"_s});
    QProcessEnvironment xfce; // where Qt lets a combo box handle Enter
    xfce.insert(u"XDG_CURRENT_DESKTOP"_s, u"XFCE"_s);
    // Has to happen before start(), which launches the program.
    quorin.addToEnvironment(xfce);
    start(ollama);
    fingers.tap("Escape");
    fingers.press({"Control_R", "Control_L"});
    fingers.release();
    ASSERT_TRUE(isInFront(u"Type a Command"_s));
    type(u"generate a script to greet people\r"_s);
    orderAndRun(u"greet\r"_s);
    EXPECT_TRUE(user.sees(u"Errors fixed"_s));
    // Only the name was typed on the first page, so this description must come from the command.
    EXPECT_TRUE(std::ranges::any_of(ollama.server.requests(), [](const HttpServer::Request& request) {
        return request.body.contains("DESCRIPTION: generate a script to greet people");
    }));
}
