/*
 * Starts a copy of the shell as if it were a messaging app, and checks which further starts of it
 * RepeatedStarts notes. Starts from outside count, but not those in a terminal or by the app
 * itself. The app has to be frontmost before the shortcuts change.
 */
#include "platform/linux/RepeatedStarts.h"

#include "support/Await.h"
#include "support/ScriptedKeyWatcher.h"
#include "support/ScriptedWorkspace.h"

#include <gtest/gtest.h>
#include <QProcess>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

// A link to another conversation starts the messaging app again.
TEST(RepeatedStartsTest, IgnoresNewTerminalsAndWhatTheProgramStartsItself)
{
    const QTemporaryDir folder;
    const QString program = folder.filePath(u"chat"_s);
    // The copy gives the app a program file of its own, so other shells aren't mistaken for it.
    ASSERT_TRUE(QFile::copy(u"/bin/sh"_s, program));
    QProcess chat;
    // The last argument becomes $0, so after the first line of input, the app starts its own
    // program again as a child.
    chat.start(program, {u"-c"_s, u"echo; read line; \"$0\" -c 'echo; read line'"_s, program});
    ASSERT_TRUE(chat.waitForReadyRead());
    const Application application{.processId = chat.processId()};
    auto workspace = std::make_unique<ScriptedWorkspace>();
    workspace->frontmost = application;
    // The workspace is moved into place below, but it stays the same object, so this reference can
    // still change it.
    std::optional<Application>& frontmost = workspace->frontmost;
    Workspace::install(std::move(workspace));
    ScriptedKeyWatcher shortcuts;
    RepeatedStarts starts(shortcuts);
    Q_EMIT shortcuts.changed({.hold = true});

    const auto hasNoted = [&] {
        QProcess::execute(program, {u"-c"_s, u"exit"_s});
        return starts.lastOf(application) > KeyWatcher::TimePoint();
    };
    EXPECT_TRUE(waitUntil(hasNoted)) << "the app has to be open for a second";
    frontmost->kind = ApplicationKind::terminal;
    RepeatedStarts inTerminal(shortcuts);
    Q_EMIT shortcuts.changed({.hold = true});
    // Only the start of the program matters here, as the result is about the other watcher.
    hasNoted();
    EXPECT_EQ(inTerminal.lastOf(application), KeyWatcher::TimePoint());
    const auto last = starts.lastOf(application);
    chat.readAll();
    chat.write("\n");
    ASSERT_TRUE(chat.waitForReadyRead());
    EXPECT_EQ(starts.lastOf(application), last);
    chat.kill();
    chat.waitForFinished();
}
