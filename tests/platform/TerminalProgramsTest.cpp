/*
 * Runs commands in pseudo-terminals made by "script" and checks which file fileInTextEditor()
 * finds from the terminal's process ID.
 */
#include "platform/TerminalPrograms.h"

#include "support/Await.h"

#include <gtest/gtest.h>
#include <QDir>
#include <QFile>
#include <QProcess>

using namespace Qt::StringLiterals;

TEST(TerminalProgramsTest, DistinguishesThemFromAPrompt)
{
    if (!QFile::exists(u"/usr/bin/editor"_s))
        GTEST_SKIP() << "no text editor is installed";
    const struct
    {
        QString command;
        // No value means that no text editor is running, while an empty name means an editor
        // without a file. The comparison below keeps the two apart.
        std::optional<QString> file = {}; // in a text editor
    } cases[] = {
        {u"echo; TERM=xterm editor"_s, u""_s},
        {u"echo; TERM=xterm editor /tmp/letter.txt"_s, u"letter.txt"_s},
        {u"echo; TERM=xterm script -qc 'editor a.py' /dev/null"_s, u"a.py"_s}, // sudo shows its program in the same way
        {u"echo; cat"_s},
    };
    for (const auto& [command, file] : cases) {
        QProcess terminal;
        terminal.setWorkingDirectory(QDir::homePath()); // some editors save unfinished text there when they're ended
        terminal.start(u"script"_s, {u"-qfc"_s, command, u"/dev/null"_s});
        EXPECT_TRUE(terminal.waitForReadyRead());
        const Application application{.kind = ApplicationKind::terminal, .processId = terminal.processId()};
        // The output read above comes from "echo", before the editor starts, so the result may
        // take a while to become right.
        EXPECT_TRUE(waitUntil([&] { return fileInTextEditor(application) == file; })) << command.toStdString();
        terminal.kill();
        terminal.waitForFinished();
    }
    EXPECT_FALSE(fileInTextEditor(Application()));
}
