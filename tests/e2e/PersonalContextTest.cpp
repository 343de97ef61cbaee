/*
 * Dictates into a real text window and checks which personal details end up in the model's prompt:
 * facts learned from earlier dictations, or text visible on the screen. It also restarts the
 * program to see that deleted facts stay deleted and that a blocklist file is read. The tests
 * switch on a feature in the settings first, then call open() to give the window its identity, and
 * only then dictate().
 */
#include "e2e/Dictating.h"

#include <QPlainTextEdit>

/// A real text window that poses as whichever application the test names.
class PersonalContextTest : public Dictating
{
protected:
    void open(const QString& windowClass)
    {
        field.setFont({u"Inter"_s, 14});
        field.resize(700, 300);
        field.show();
        output(u"xdotool"_s, {u"windowactivate"_s, QString::number(field.winId())});
        frontmost([&](const Application& front) { return front.window == field.winId(); });
        // Not earlier, because Qt would replace the class with its own.
        output(u"xdotool"_s, {u"set_window"_s, u"--class"_s, windowClass, QString::number(field.winId())});
        // Dictating before the new class is noticed would count for the wrong application.
        frontmost([&](const Application& front) { return front.nativeIdentifier == windowClass; });
    }

    void openWorkflowsTab()
    {
        ASSERT_TRUE(user.openSettings(u"Automation"_s));
        ASSERT_TRUE(user.click(u"Manage Policies"_s));
        ASSERT_TRUE(user.click(u"Workflows"_s));
    }

    /// Dictates, waits until the answer is in the field, and returns the prompt.
    QByteArray dictate()
    {
        const QString before = field.toPlainText();
        speak();
        fingers.release();
        // The overlay must be gone too, so that the next dictation starts afresh. This can't be an
        // ASSERT, which needs a method that returns nothing.
        EXPECT_TRUE(waitUntil([&] { return field.toPlainText() != before && overlay().isEmpty(); }))
            << "The field contains: " << field.toPlainText().toStdString()
            << "\nThe model was asked: " << prompt().toStdString();
        return prompt();
    }

    QPlainTextEdit field;
};

TEST_F(PersonalContextTest, LearnsAndForgetsFactsFromEmails)
{
    // The capitals in "forWard" and "meTers." are the two differences from which the two facts
    // below are learned.
    sentence = "Go forWard ten meTers."; // what the recording says
    ASSERT_TRUE(user.openSettings(u"User Memory"_s));
    ASSERT_TRUE(user.click(u"Enabled"_s));
    fingers.tap("Escape");
    open(u"thunderbird"_s);
    // Nothing has been learned yet. The facts come from this dictation and appear in the prompt of
    // the next.
    EXPECT_FALSE(dictate().contains("<user_memory>"));
    const QByteArray second = dictate();
    EXPECT_TRUE(second.contains("- Prefers 'forWard' over 'forward'")) << second.toStdString();
    EXPECT_TRUE(second.contains("- Prefers 'meTers.' over 'meters.'")) << second.toStdString();

    ASSERT_TRUE(user.openSettings(u"User Memory"_s));
    ASSERT_TRUE(user.click(u"View Memory"_s));
    ASSERT_TRUE(user.sees(u"2 facts"_s));
    ASSERT_TRUE(user.click(u"Delete"_s));
    ASSERT_TRUE(user.sees(u"1 fact ("_s));
    // By default, kill sends SIGTERM, so the program can end in an orderly way, unlike in the
    // destructor of Program.
    output(u"kill"_s, {QString::number(quorin.processId())});
    ASSERT_TRUE(quorin.hasEnded());
    // Counted after the old process has ended, so one more request means that the new one is
    // running.
    const qsizetype requests = model.requests().size();
    quorin.start();
    ASSERT_TRUE(model.waitForRequests(requests + 1));
    ASSERT_TRUE(user.openSettings(u"User Memory"_s));
    ASSERT_TRUE(user.click(u"View Memory"_s));
    EXPECT_TRUE(user.sees(u"1 fact ("_s));
}

TEST_F(PersonalContextTest, IncludesVisibleTextInThePrompt)
{
    ASSERT_NO_FATAL_FAILURE(openWorkflowsTab());
    ASSERT_TRUE(user.click(u"Screen Context Awareness"_s));
    const QString settings = quorin.home() + u"/.local/share/Quorin/settings.json"_s;
    // Goes on only when the change has reached the settings file.
    ASSERT_TRUE(waitUntil([&] { return readFile(settings).contains("screenContextEnabled"); }));
    // Otherwise, the test would mistake this window for the overlay.
    output(u"xdotool"_s, {u"search"_s, u"--name"_s, u"^Policy Manager$"_s, u"windowminimize"_s, u"--sync"_s});
    field.setPlainText(u"The harbour opens at nine\nBring the green folder\n\n"_s);
    // Dictated text is added at the end, below the blank lines, so the two lines that the prompt
    // should quote stay intact.
    field.moveCursor(QTextCursor::End);
    open(u"kate"_s);
    // A prompt doesn't wait for the window's text, so on a busy computer, only a later one has it.
    QByteArray prompt;
    // Stops at the first prompt with the screen's text. After ten without it, the check below
    // fails and prints the last one.
    for (int attempt = 0; attempt < 10 && !prompt.contains("<screen_context>"); ++attempt)
        prompt = dictate();
    // The raw string looks for a backslash and an n, because the request is JSON, in which line
    // breaks are escaped.
    EXPECT_TRUE(prompt.contains(R"(in Kate. Here is the visible text on their screen:\nThe harbour opens at nine\n)"))
        << prompt.toStdString();
}

TEST_F(PersonalContextTest, LoadsTheBlocklistButNoRecognitionLibraries)
{
    // The program has to end first, so that the new process finds the file when it starts.
    output(u"kill"_s, {QString::number(quorin.processId())});
    ASSERT_TRUE(quorin.hasEnded());
    writeFile(quorin.home() + u"/.local/share/Quorin/enterprise-config.plist"_s,
              "<plist><dict><key>screenContextBlockedApps</key><array><string>Payroll</string></array></dict></plist>");
    const qsizetype requests = model.requests().size();
    quorin.start();
    ASSERT_TRUE(model.waitForRequests(requests + 1));
    ASSERT_NO_FATAL_FAILURE(openWorkflowsTab());
    EXPECT_TRUE(user.sees(u"Payroll"_s));
    // Linux lists here the files mapped into the process, including its shared libraries. Read
    // after the tab has opened, it covers that step as well.
    const QString libraries = output(u"cat"_s, {u"/proc/%1/maps"_s.arg(quorin.processId())});
    // Shows that the list could be read. An empty one would pass the next check.
    EXPECT_TRUE(libraries.contains(u"libQt6Core"));
    EXPECT_FALSE(libraries.contains(u"libtesseract") || libraries.contains(u"liblept") ||
                 libraries.contains(u"libsherpa"));
}
