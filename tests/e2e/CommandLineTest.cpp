/*
 * Installs the build into a temporary folder and runs the installed program with different
 * arguments and displays, each time with an empty home folder. It checks the exit status, the
 * message and that no autostart entry was made, so that a question on the command line has no
 * lasting effect.
 */
#include "base/process/Process.h"
#include "support/Await.h"

#include <gmock/gmock.h>
#include <QCoreApplication>
#include <QDir>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using testing::HasSubstr;

TEST(CommandLineTest, AnswersWithoutTouchingTheHomeFolder)
{
    const QTemporaryDir prefix;
    const QString build = QCoreApplication::applicationDirPath() + u"/.."_s;
    const ProcessCommand install{u"cmake"_s, {u"--install"_s, build, u"--prefix"_s, prefix.path()}};
    ASSERT_TRUE(await(runProcess(install)).succeeded());
    EXPECT_TRUE(QFile::exists(prefix.filePath(u"share/applications/com.quorin.Quorin.desktop"_s)));
    EXPECT_TRUE(QFile::exists(prefix.filePath(u"share/icons/hicolor/scalable/apps/quorin.svg"_s)));

    const QString screen = qEnvironmentVariable("DISPLAY");
    // Help has to work without a display, and a wrong argument has to end with 1 even with one. No
    // display and one that doesn't exist, ":9999", must both lead to the same message.
    const struct
    {
        QStringList arguments;
        QString display;
        int status;
        const char* says;
    } cases[] = {
        {{u"--help"_s}, {}, 0, "--test-mode"},
        {{u"--version"_s}, screen, 0, "Quorin "},
        {{u"--colour"_s}, screen, 1, "colour"},
        {{u"notes.txt"_s}, screen, 1, "notes.txt"},
        {{}, {}, 1, "graphical"},
        {{}, u":9999"_s, 1, "graphical"},
    };
    for (const auto& [arguments, display, status, says] : cases) {
        const QTemporaryDir home;
        const ProcessResult ended =
            await(runProcess({.program = prefix.filePath(u"bin/quorin"_s),
                              .arguments = arguments,
                              .folder = home.path(),
                              .environment = {{u"HOME"_s, home.path()},
                                              {u"DISPLAY"_s, display},
                                              {u"QT_QPA_PLATFORM"_s, u"wayland"_s}}}, // as in some Wayland sessions
                             {.limit = 20s}));
        EXPECT_EQ(ended.end, ProcessResult::End::exited) << says;
        EXPECT_EQ(ended.status, status) << says;
        // Answers belong on the standard output and complaints on the standard error, so the
        // status decides where to look.
        EXPECT_THAT((status == 0 ? ended.output : ended.errors).toStdString(), HasSubstr(says));
        EXPECT_FALSE(QDir(home.path()).exists(u".config/autostart"_s)) << says;
    }
}
