#include "platform/linux/LinuxLoginItem.h"

#include "base/Files.h"
#include "platform/linux/DesktopEntry.h"

#include <QFile>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

std::unique_ptr<LoginItem> LoginItem::forThisDesktop()
{
    const QString settings = QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation);
    return std::make_unique<LinuxLoginItem>(settings + "/autostart/quorin.desktop"_L1,
                                            DesktopEntry::preferredProgram());
}

bool LinuxLoginItem::isEnabled() const
{
    const QByteArray entry = readFileIfPossible(m_entryPath);
    const QList<QByteArray> lines = entry.split('\n');
    // Desktops add these lines when users turn off an entry in the desktop's own settings.
    return !entry.isEmpty() && !lines.contains("Hidden=true") && !lines.contains("X-GNOME-Autostart-enabled=false") &&
           !DesktopEntry::isOrphaned(lines);
}

void LinuxLoginItem::setEnabled(bool enabled)
{
    if (!enabled) {
        QFile entry(m_entryPath);
        if (entry.exists() && !entry.remove())
            throw Error(entry.errorString());
        return;
    }
    writeFile(m_entryPath, DesktopEntry::forQuorin(m_program, "--"_L1 + option));
}

void LinuxLoginItem::renew()
{
    if (const std::optional<QByteArray> entry = readFileIfPresent(m_entryPath)) {
        // Only change the program, because users add variables, and desktops add lines like "Hidden=true".
        if (const QByteArray renewed = DesktopEntry::withProgram(*entry, m_program); renewed != *entry)
            writeFile(m_entryPath, renewed);
    }
    DesktopEntry::renew(m_program);
}
