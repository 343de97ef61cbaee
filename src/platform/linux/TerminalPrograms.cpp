#include "platform/TerminalPrograms.h"

#include "base/Files.h"
#include "platform/linux/Processes.h"
#include "platform/ProgramCategories.h"

#include <algorithm>
#include <QDir>
#include <QSet>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

namespace {
/// Whether the process gets the keys that are typed in its terminal.
bool isInForeground(qint64 process)
{
    const QList<QByteArray> status = processStatus(process);
    return status.size() > 5 && status[2] == status[5];
}

QStringList argumentsOf(qint64 process)
{
    const QByteArray content = readFileIfPossible(u"/proc/%1/cmdline"_s.arg(process));
    return QString::fromLocal8Bit(content).split(u'\0', Qt::SkipEmptyParts);
}

/// The file's name, without its folder. Options come first, and some have a value.
QString fileFrom(const QStringList& arguments)
{
    const QString last = arguments.size() > 1 ? arguments.last() : QString();
    return last.startsWith(u'-') || last.startsWith(u'+') ? QString() : last.section(u'/', -1);
}

bool isTextEditor(qint64 process)
{
    const QString started = argumentsOf(process).value(0);
    const QString program = QFileInfo(QStandardPaths::findExecutable(started)).canonicalFilePath().section(u'/', -1);
    // Debian's list of the programs that `editor` can start. Some of them are links, such as `emacs`.
    const QList<QByteArray> editors = readFileIfPossible(u"/var/lib/dpkg/alternatives/editor"_s).split('\n');
    return std::ranges::any_of(editors,
                               [&](const QByteArray& path) {
                                   const QString editor = QString::fromLocal8Bit(path).section(u'/', -1);
                                   return !editor.isEmpty() &&
                                          (editor == program || editor == started.section(u'/', -1));
                               }) ||
           categoriesOfProgram(program).contains(u"TextEditor");
}
} // namespace

std::optional<QString> fileInTextEditor(const Application& terminal)
{
    QSet<QString> files;
    QHash<QByteArray, bool> tabs; // by terminal device
    QSet<QByteArray> outer;       // devices with a program that shows another one inside, as sudo does
    for (const qint64 process : processesOf(terminal.processId)) {
        const QByteArray device = processStatus(process).value(4, "0");
        const qint64 parent = processStatus(process).value(1).toLongLong();
        const QByteArray parentDevice = processStatus(parent).value(4);
        if (isInForeground(parent) && device != "0" && device != parentDevice)
            outer << parentDevice;
        if (!isInForeground(process))
            continue;
        const bool isEditor = isTextEditor(process);
        tabs[device] |= isEditor;
        if (isEditor && !isTextEditor(parent)) // Emacs starts others to compile its own code
            files << fileFrom(argumentsOf(process));
    }
    tabs.removeIf([&](const auto& tab) { return outer.contains(tab.key()); });
    if (tabs.isEmpty() || tabs.values().contains(false))
        return std::nullopt;
    return files.size() == 1 ? *files.begin() : QString();
}
