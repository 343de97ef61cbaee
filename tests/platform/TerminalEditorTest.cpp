/*
 * Starts a text editor and a plain prompt, each in a pseudo-terminal made by "script", and checks
 * that isTextEditorIn() tells them apart by the terminal's process ID.
 */
#include "platform/TerminalEditor.h"

#include "support/Await.h"

#include <gtest/gtest.h>
#include <QFile>
#include <QProcess>

using namespace Qt::StringLiterals;

TEST(TerminalEditorTest, DistinguishesAnEditorFromAPrompt)
{
    if (!QFile::exists(u"/usr/bin/editor"_s))
        GTEST_SKIP() << "no text editor is installed";
    const auto openTerminal = [](QProcess& terminal, const QString& command) {
        terminal.start(u"script"_s, {u"-qfc"_s, command, u"/dev/null"_s});
        // The "echo" before each command gives output to wait for. It shows that the shell is
        // running, but the editor starts only afterwards, so its check must poll.
        EXPECT_TRUE(terminal.waitForReadyRead());
        return Application{.kind = ApplicationKind::terminal, .processId = terminal.processId()};
    };
    QProcess withEditor;
    QProcess withPrompt;
    const Application editor = openTerminal(withEditor, u"echo; TERM=xterm editor"_s);
    const Application prompt = openTerminal(withPrompt, u"echo; cat"_s);
    EXPECT_TRUE(waitUntil([&] { return isTextEditorIn(editor); }));
    EXPECT_FALSE(isTextEditorIn(prompt));
    EXPECT_FALSE(isTextEditorIn(Application()));
    for (QProcess* const terminal : {&withEditor, &withPrompt}) {
        terminal->kill();
        terminal->waitForFinished();
    }
}
