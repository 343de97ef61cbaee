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

bool isUsable(const QString& path)
{
    QFile file(path);
    const QByteArray entry = file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    const bool isFromOlderQuorin = entry.contains("\nTryExec=") && !entry.contains("\nActions=");
    return !entry.isEmpty() && !isFromOlderQuorin && !DesktopEntry::isOrphaned(entry.split('\n'));
}

} // namespace

QByteArray DesktopEntry::forQuorin(const QString& program, const QString& arguments)
{
    return u"[Desktop Entry]\nType=Application\nName=Quorin\nIcon=quorin\nExec=%1%2\nTryExec=%3\n"_s
        .arg(quoted(program), arguments.isEmpty() ? QString() : u' ' + arguments,
             QString(program).replace(u'\\', uR"(\\)"_s))
        .toUtf8();
}

bool DesktopEntry::isOrphaned(const QList<QByteArray>& lines)
{
    constexpr QByteArrayView key = "TryExec=";
    return std::ranges::any_of(lines, [key](const QByteArray& line) {
        return line.startsWith(key) &&
               QStandardPaths::findExecutable(QString::fromUtf8(line.sliced(key.size()).replace(R"(\\)", R"(\)")))
                   .isEmpty();
    });
}

void DesktopEntry::createIfMissing(const QString& program)
{
    const QString name = QGuiApplication::desktopFileName() + ".desktop"_L1;
    const QStringList entries =
        QStandardPaths::locateAll(QStandardPaths::ApplicationsLocation, name); // the user's own entry comes first
    for (const QString& entry : entries) {
        if (isUsable(entry))
            return;
        QFile::remove(entry); // otherwise, it would hide the package's entry
    }
    const QString data = QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation);
    QBuffer icon;
    if (QGuiApplication::windowIcon().pixmap(256).save(&icon, "PNG"))
        writeFile(data + "/icons/hicolor/256x256/apps/quorin.png"_L1, icon.data());
    writeFile(data + "/applications/"_L1 + name, forQuorin(program) + settingsAction(program));
}
