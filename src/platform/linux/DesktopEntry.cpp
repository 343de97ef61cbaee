#include "platform/linux/DesktopEntry.h"

#include "base/Files.h"

#include <algorithm>
#include <QBuffer>
#include <QFile>
#include <QGuiApplication>
#include <QIcon>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

namespace {

/// Quotes a path for the `Exec` key. It's escaped twice, because the value is also a string.
QString quoted(QString program)
{
    program.replace(u"\\"_s, uR"(\\\\)"_s);
    for (const QChar special : {u'"', u'`', u'$'})
        program.replace(special, uR"(\\)"_s + special);
    return u'"' + program.replace(u"%"_s, u"%%"_s) + u'"';
}

/// Adds "Settings" to the menu that desktops show for Quorin's icon. Without a tray, that's the only way to open the
/// settings while another window is open: starting Quorin again only brings that window to the front.
QByteArray settingsAction(const QString& program)
{
    return "Actions=settings;\n\n[Desktop Action settings]\nName=Settings\nExec=" + quoted(program).toUtf8() + '\n';
}

QString ownEntry()
{
    return QStandardPaths::writableLocation(QStandardPaths::ApplicationsLocation) + u'/' +
           QGuiApplication::desktopFileName() + ".desktop"_L1;
}

QString ownIcon()
{
    return QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) +
           "/icons/hicolor/256x256/apps/quorin.png"_L1;
}

/// All entries for Quorin. The user's own comes first and hides the package's.
QStringList allEntries()
{
    return QStandardPaths::locateAll(QStandardPaths::ApplicationsLocation,
                                     QGuiApplication::desktopFileName() + ".desktop"_L1);
}

QString escaped(QString program)
{
    return program.replace(u'\\', uR"(\\)"_s);
}

/// The program that must exist for the entry to count. Empty if the entry doesn't say.
QString requiredProgram(const QList<QByteArray>& lines)
{
    constexpr QByteArrayView key = "TryExec=";
    const auto line = std::ranges::find_if(lines, [key](const QByteArray& line) { return line.startsWith(key); });
    return line == lines.end() ? QString() : QString::fromUtf8(line->sliced(key.size())).replace(uR"(\\)"_s, u"\\"_s);
}

} // namespace

QByteArray DesktopEntry::forQuorin(const QString& program, const QString& arguments)
{
    return u"[Desktop Entry]\nType=Application\nName=Quorin\nIcon=quorin\nExec=%1%2\nTryExec=%3\n"_s
        .arg(quoted(program), arguments.isEmpty() ? QString() : u' ' + arguments, escaped(program))
        .toUtf8();
}

QByteArray DesktopEntry::withProgram(const QByteArray& entry, const QString& program)
{
    const QString before = requiredProgram(entry.split('\n'));
    if (before.isEmpty() || !entry.contains(quoted(before).toUtf8())) // somebody has written the entry by hand
        return entry;
    return QString::fromUtf8(entry)
        .replace(quoted(before), quoted(program))
        .replace("\nTryExec="_L1 + escaped(before), "\nTryExec="_L1 + escaped(program))
        .toUtf8();
}

bool DesktopEntry::isOrphaned(const QList<QByteArray>& lines)
{
    const QString program = requiredProgram(lines);
    return !program.isEmpty() && QStandardPaths::findExecutable(program).isEmpty();
}

QString DesktopEntry::preferredProgram()
{
    const QString installed = QStandardPaths::findExecutable(u"quorin"_s);
    return installed.isEmpty() ? QCoreApplication::applicationFilePath() : installed;
}

void DesktopEntry::renew(const QString& program)
{
    const QString path = ownEntry();
    const std::optional<QByteArray> entry = readFileIfPresent(path);
    const bool isOurs = entry && (entry->isEmpty() || entry->contains("\nTryExec="));
    if (!isOurs)
        return;
    if (std::ranges::any_of(allEntries(), [&path](const QString& other) { return other != path; })) {
        QFile::remove(path);
        QFile::remove(ownIcon());
        return;
    }
    const bool isFromOlderQuorin = !entry->contains("\nActions=");
    const QByteArray renewed =
        isFromOlderQuorin ? forQuorin(program) + settingsAction(program) : withProgram(*entry, program);
    if (renewed != *entry)
        writeFile(path, renewed);
}

bool DesktopEntry::createIfMissing(const QString& program)
{
    renew(program);
    if (!allEntries().isEmpty())
        return false;
    QBuffer icon;
    if (QGuiApplication::windowIcon().pixmap(256).save(&icon, "PNG"))
        writeFile(ownIcon(), icon.data());
    writeFile(ownEntry(), forQuorin(program) + settingsAction(program));
    return true;
}
