#include "platform/linux/LinuxLoginItem.h"

#include "base/Files.h"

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
    return !lines.contains("Hidden=true") && !lines.contains("X-GNOME-Autostart-enabled=false");
}

void LinuxLoginItem::setEnabled(bool enabled)
{
    if (!enabled) {
        QFile entry(m_entryPath);
        if (entry.exists() && !entry.remove())
            throw Error(entry.errorString());
        return;
    }
    writeFile(m_entryPath,
              u"[Desktop Entry]\nType=Application\nName=Quorin\nExec=%1\n"_s.arg(quoted(m_program)).toUtf8());
}
