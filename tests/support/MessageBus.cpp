/*
 * Runs a private session bus whose socket and service files share one temporary folder. The
 * constructor starts the daemon and waits for its address. The other methods change what the bus
 * can start by adding or removing service files in that folder.
 */
#include "support/MessageBus.h"

#include "base/Files.h"

using namespace Qt::StringLiterals;

namespace {
// Not the usual <servicedir>, because services that are installed on this computer must not start automatically.
const QString configuration = uR"(<busconfig>
  <type>session</type>
  <listen>unix:dir=%1</listen>
  <servicedir>%1</servicedir>
  <policy context="default"><allow send_destination="*"/><allow receive_sender="*"/><allow own="*"/></policy>
</busconfig>)"_s;
} // namespace

MessageBus::MessageBus()
{
    const QString file = m_folder.filePath(u"session.conf"_s);
    writeFile(file, configuration.arg(m_folder.path()).toUtf8());
    m_daemon.launch(u"dbus-daemon"_s, {u"--config-file="_s + file, u"--nofork"_s, u"--print-address"_s});
    // The daemon prints its address once it is listening. The loop also ends if no output comes,
    // and the address is then empty.
    while (!m_daemon.canReadLine() && m_daemon.waitForReadyRead())
        ;
    m_address = QString::fromUtf8(m_daemon.readLine().trimmed());
}

void MessageBus::offer(const QString& service) const
{
    const QString file = service + u".service"_s;
    writeFile(m_folder.filePath(file), readFile(u"/usr/share/dbus-1/services/"_s + file));
}

void MessageBus::announce(const QString& service) const
{
    // The bus lists the service, but starting it would run a program that fails at once.
    writeFile(m_folder.filePath(service + u".service"_s),
              u"[D-BUS Service]\nName=%1\nExec=/bin/false\n"_s.arg(service).toUtf8());
}

void MessageBus::withdraw(const QString& service) const
{
    QFile::remove(m_folder.filePath(service + u".service"_s));
}
