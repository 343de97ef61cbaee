/*
 * Runs small scripts with sh and checks that scriptOf() finds the script among the arguments,
 * skipping options such as -e, and ignores files whose names don't look like programs.
 */
#include "platform/linux/Processes.h"

#include <gtest/gtest.h>
#include <QProcess>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

TEST(ProcessesTest, KnowsWhichScriptAnInterpreterRuns)
{
    const QTemporaryDir folder;
    for (const auto& [name, isScript] :
         {std::pair(u"chat.py"_s, true), {u"chat.jar"_s, true}, {u"notes.txt"_s, false}}) {
        QFile file(folder.filePath(name));
        // The echo shows that the script is running, and the read keeps the process alive while it
        // is examined.
        ASSERT_TRUE(file.open(QFile::WriteOnly) && file.write("echo; read line") && file.flush());
        QProcess program;
        program.setWorkingDirectory(folder.path());
        program.start(u"sh"_s, {u"-e"_s, name});
        ASSERT_TRUE(program.waitForReadyRead());
        EXPECT_EQ(QFileInfo(scriptOf(program.processId())).fileName(), isScript ? name : QString());
        program.write("\n");
        program.waitForFinished();
    }
}
