#include "platform/TerminalPrograms.h"

#include "support/Await.h"

#include <gtest/gtest.h>
#include <QDir>
#include <QFile>
#include <QProcess>
#include <QTcpServer>

using namespace Qt::StringLiterals;

TEST(TerminalProgramsTest, DistinguishesThemFromAPrompt)
{
    if (!QFile::exists(u"/usr/bin/editor"_s))
        GTEST_SKIP() << "no text editor is installed";
    QTcpServer server;
    server.listen(QHostAddress::LocalHost, 6667); // if the port is taken, that server will do
    const QString chat = u"bash -c 'exec 3<>/dev/tcp/127.0.0.1/6667; echo; cat'"_s;
    const struct
    {
        QString command;
        std::optional<QString> file = {}; // in a text editor
        bool isMessagingApp = false;
    } cases[] = {
        {u"echo; TERM=xterm editor"_s, u""_s},
        {u"echo; TERM=xterm editor /tmp/letter.txt"_s, u"letter.txt"_s},
        {u"echo; TERM=xterm script -qc 'editor a.py' /dev/null"_s, u"a.py"_s}, // sudo shows its program in the same way
        {u"echo; cat"_s},
        {chat, {}, true},
        {u"setsid -f script -qfc \"%1\" /dev/null; cat"_s.arg(chat), {}, true}, // as in tmux
    };
    for (const auto& [command, file, isMessagingApp] : cases) {
        QProcess terminal;
        terminal.setWorkingDirectory(QDir::homePath()); // some editors save unfinished text there when they're ended
        terminal.start(u"script"_s, {u"-qfc"_s, command, u"/dev/null"_s});
        EXPECT_TRUE(terminal.waitForReadyRead());
        const Application application{.kind = ApplicationKind::terminal, .processId = terminal.processId()};
        EXPECT_TRUE(waitUntil([&] { return fileInTextEditor(application) == file; })) << command.toStdString();
        EXPECT_EQ(isMessagingAppIn(application), isMessagingApp) << command.toStdString();
        terminal.kill();
        terminal.waitForFinished();
    }
    EXPECT_FALSE(fileInTextEditor(Application()));
}
