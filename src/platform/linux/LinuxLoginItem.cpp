#include "platform/linux/LinuxLoginItem.h"

#include "base/Files.h"

#include <algorithm>
#include <QCoreApplication>
#include <QFile>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

namespace {

/// As `Exec` wants a path: in quotes, with escapes that are escaped once more because the value is a string.
QString quoted(QString program)
{
    program.replace(u"\\"_s, uR"(\\\\)"_s);
    for (const QChar special : {u'"', u'`', u'$'})
        program.replace(special, uR"(\\)"_s + special);
    return u'"' + program.replace(u"%"_s, u"%%"_s) + u'"';
}

/// The program that `TryExec` names is missing, so desktops skip the entry: its package or clone was removed.
bool isOrphaned(const QList<QByteArray>& lines)
{
    constexpr QByteArrayView key = "TryExec=";
    return std::ranges::any_of(lines, [key](const QByteArray& line) {
        return line.startsWith(key) &&
               QStandardPaths::findExecutable(QString::fromUtf8(line.sliced(key.size()).replace(R"(\\)", R"(\)")))
                   .isEmpty();
    });
}

} // namespace

std::unique_ptr<LoginItem> LoginItem::forThisDesktop()
{
    const QString settings = QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation);
    return std::make_unique<LinuxLoginItem>(settings + "/autostart/quorin.desktop"_L1,
                                            QCoreApplication::applicationFilePath());
}

bool LinuxLoginItem::isEnabled() const
{
    QFile entry(m_entryPath);
    if (!entry.open(QIODevice::ReadOnly))
        return false;
    // How desktops switch an entry off in their own list of such programs.
    const QList<QByteArray> lines = entry.readAll().split('\n');
    return !lines.contains("Hidden=true") && !lines.contains("X-GNOME-Autostart-enabled=false") && !isOrphaned(lines);
}

void LinuxLoginItem::setEnabled(bool enabled)
{
    if (!enabled) {
        QFile entry(m_entryPath);
        if (entry.exists() && !entry.remove())
            throw Error(entry.errorString());
        return;
    }
    writeFile(m_entryPath, u"[Desktop Entry]\nType=Application\nName=Quorin\nExec=%1 --%2\nTryExec=%3\n"_s
                               .arg(quoted(m_program), option, QString(m_program).replace(u'\\', uR"(\\)"_s))
                               .toUtf8());
}
