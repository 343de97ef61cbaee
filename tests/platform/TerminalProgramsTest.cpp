#include "platform/TerminalPrograms.h"

#include "support/Await.h"

#include <gtest/gtest.h>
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
        bool isTextEditor = false;
        bool isMessagingApp = false;
    } cases[] = {
        {u"echo; TERM=xterm editor"_s, true},
        {u"echo; cat"_s},
        {chat, false, true},
        {u"setsid -f script -qfc \"%1\" /dev/null; cat"_s.arg(chat), false, true}, // as in tmux
    };
    for (const auto& [command, isTextEditor, isMessagingApp] : cases) {
        QProcess terminal;
        terminal.start(u"script"_s, {u"-qfc"_s, command, u"/dev/null"_s});
        EXPECT_TRUE(terminal.waitForReadyRead());
        const Application application{.kind = ApplicationKind::terminal, .processId = terminal.processId()};
        EXPECT_TRUE(waitUntil([&] { return isTextEditorIn(application) == isTextEditor; }));
        EXPECT_EQ(isMessagingAppIn(application), isMessagingApp) << command.toStdString();
        terminal.kill();
        terminal.waitForFinished();
    }
    EXPECT_FALSE(isTextEditorIn(Application()));
}
