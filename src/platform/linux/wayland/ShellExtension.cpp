/*
 * Installs Quorin's extension for GNOME and finds out whether it's switched on and whether it has
 * failed. The files are copied from Quorin's resources to the user's data folder. The program
 * `gsettings` reads and changes the shell's two lists of extensions, and the shell itself is asked
 * over the bus about failures.
 */
#include "platform/linux/wayland/ShellExtension.h"

#include "base/Files.h"
#include "base/Log.h"
#include "base/process/Process.h"
#include "platform/linux/BusCall.h"

#include <QDBusArgument>
#include <QDir>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

namespace {
const QString name = u"windows@quorin"_s;
const QString enabledList = u"enabled-extensions"_s;
const QString disabledList = u"disabled-extensions"_s; ///< takes precedence over the other list

QDir folder()
{
    return QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) + "/gnome-shell/extensions/"_L1 + name;
}

void writeFiles()
{
    const QDir source(u":/platform/gnome"_s);
    for (const QString& file : source.entryList()) {
        const QByteArray content = readFile(source.filePath(file));
        // Only write files whose content differs.
        if (readFileIfPresent(folder().filePath(file)) != content)
            writeFile(folder().filePath(file), content);
    }
}

Task<QString> settings(QStringList arguments)
{
    const ProcessResult result = co_await runProcess({u"gsettings"_s, arguments}, {.limit = 10s});
    if (!result.succeeded())
        throw Error(QString::fromUtf8(result.errors).trimmed());
    co_return QString::fromUtf8(result.output).trimmed();
}

/// Reads a list such as "['one@place', 'other@place']" or "@as []".
Task<QStringList> extensionsIn(QString list)
{
    // Takes what's between the brackets: "['a@b', 'c@d']" becomes "'a@b', 'c@d'", and "@as []"
    // becomes an empty string and thus an empty list. The entries keep their quotes, so the
    // callers compare them with a quoted name.
    const QString all =
        (co_await settings({u"get"_s, u"org.gnome.shell"_s, list})).section(u'[', 1).section(u']', 0, 0);
    QStringList names;
    for (const QString& entry : all.split(u',', Qt::SkipEmptyParts))
        names << entry.trimmed();
    co_return names;
}

/// Adds Quorin's extension to this list, or removes it.
Task<> setListed(QString list, bool isListed)
{
    const QString entry = u"'%1'"_s.arg(name);
    QStringList names = co_await extensionsIn(list);
    // Don't write the setting if it's already right.
    if (names.contains(entry) == isListed)
        co_return;
    if (isListed)
        names << entry;
    else
        names.removeAll(entry);
    // The quotes are still there, so joining the names gives a valid list again, or "[]" if none
    // are left.
    co_await settings({u"set"_s, u"org.gnome.shell"_s, list, u"[%1]"_s.arg(names.join(u", "))});
}
} // namespace

bool ShellExtension::isInstalled()
{
    return folder().exists();
}

Task<bool> ShellExtension::isSwitchedOn()
{
    const QString entry = u"'%1'"_s.arg(name);
    co_return (co_await extensionsIn(enabledList)).contains(entry) &&
        !(co_await extensionsIn(disabledList)).contains(entry);
}

Task<bool> ShellExtension::hasFailed()
{
    const QString shell = u"org.gnome.Shell"_s;
    const QDBusMessage ask = QDBusMessage::createMethodCall(shell, u"/org/gnome/Shell"_s,
                                                            u"org.gnome.Shell.Extensions"_s, u"GetExtensionInfo"_s);
    const QVariant answer = co_await callOnBus(QDBusConnection::sessionBus(), ask, {name});
    const auto extension = qdbus_cast<QVariantMap>(answer); // empty until the login after the installation
    enum State { error = 3, outOfDate = 4 };
    // If the shell doesn't know the extension yet, there's no state. This gives 0, which doesn't
    // count as a failure.
    const int state = extension[u"state"_s].toInt();
    if (state == error || state == outOfDate)
        logLine(u"GNOME can't start the extension: "_s + extension[u"error"_s].toString());
    co_return state == error || state == outOfDate;
}

Task<> ShellExtension::install()
{
    writeFiles();
    co_await setListed(disabledList, false);
    co_await setListed(enabledList, true);
}

Task<> ShellExtension::update()
{
    // Without the folder, the user hasn't installed the extension, so an update must not create
    // it. The lists stay as they are, so an extension that's turned off stays off.
    if (isInstalled())
        co_await onWorker(writeFiles);
}
