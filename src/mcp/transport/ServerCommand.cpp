/*
 * Prepares a command to be started without a shell: expands "~", fills in a missing PATH and looks
 * up the program. The order matters, because the search uses the PATH from the step before. A
 * program with a slash skips the search, so a wrong path isn't noticed here.
 */
#include "mcp/transport/ServerCommand.h"

#include "base/Files.h"

#include <QDir>
#include <QRegularExpression>
#include <QStandardPaths>
#include <QVersionNumber>

using namespace Qt::StringLiterals;

namespace {
QString nvmFolder(const QString& home)
{
    const QString nvm = qEnvironmentVariable("NVM_DIR", home + u"/.nvm"_s);
    const QDir installed(nvm + u"/versions/node"_s);
    const QStringList versions = installed.entryList(QDir::Dirs | QDir::NoDotAndDotDot);
    // Without installed versions, the result may not exist. `pathWithNodeTools` filters it out
    // then.
    if (const QString current = nvm + u"/current/bin"_s; versions.isEmpty() || QFileInfo::exists(current))
        return current;
    // Compares numbers instead of text, so that "v20.1.0" counts as newer than "v9.9.0".
    const auto number = [](const QString& name) { return QVersionNumber::fromString(name.section(u'v', -1)); };
    return installed.filePath(*std::ranges::max_element(versions, std::less{}, number)) + u"/bin"_s;
}

QString pathWithNodeTools()
{
    const QString home = QDir::homePath();
    QStringList folders{nvmFolder(home),
                        home + u"/.local/share/fnm/aliases/default/bin"_s,
                        home + u"/.volta/bin"_s,
                        home + u"/.local/bin"_s,
                        u"/home/linuxbrew/.linuxbrew/bin"_s,
                        u"/usr/local/bin"_s};
    folders.removeIf([](const QString& folder) { return !QFileInfo::exists(folder); });
    // Added after the filter, because it's a whole list in one string. The folders before it take
    // precedence.
    folders << qEnvironmentVariable("PATH", u"/usr/bin:/bin:/usr/sbin:/sbin"_s);
    return folders.join(u':');
}
} // namespace

ProcessCommand ServerCommand::resolved(ProcessCommand command)
{
    // There's no shell that would expand "~/Notes" or "--root=~/Notes".
    static const QRegularExpression home(uR"(\A(-{0,2}[A-Za-z][\w-]*=)?~(?=/|\z))"_s);
    command.program = expandHome(command.program);
    for (QString& argument : command.arguments) {
        // In "--root=~/Notes", the first group is "--root=" and the match ends after "~", so
        // "/Notes" is kept. "~other/Notes" stays as it is.
        if (const auto match = home.match(argument); match.hasMatch())
            argument = match.captured(1) + QDir::homePath() + argument.sliced(match.capturedEnd());
    }
    if (!command.environment.contains(u"PATH"_s))
        command.environment.insert(u"PATH"_s, pathWithNodeTools());
    if (command.program.contains(u'/'))
        return command;

    QStringList folders = command.environment.value(u"PATH"_s).split(u':');
    folders.removeIf(QDir::isRelativePath); // these would depend on the working directory
    // With an empty list, `findExecutable` would search this application's own PATH instead.
    const QString found = folders.isEmpty() ? QString() : QStandardPaths::findExecutable(command.program, folders);
    if (found.isEmpty())
        throw ProcessError(command.program + u": command not found"_s);
    command.program = found;
    return command;
}
