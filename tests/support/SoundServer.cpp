/*
 * Runs a separate PulseAudio server whose silent speaker feeds a virtual microphone. The
 * constructor puts the server's address into the environment, where PulseAudio clients and the
 * tools started below find it, and returns once the socket exists. What `play` sends to the
 * speaker can be recorded from the microphone until `unplugMicrophone` removes it.
 */
#include "support/SoundServer.h"

#include "base/process/Process.h"
#include "support/Patience.h"

#include <QDeadlineTimer>
#include <QFile>
#include <QThread>

using namespace Qt::StringLiterals;

SoundServer::SoundServer()
{
    const QString socket = m_folder.filePath(u"socket"_s);
    qputenv("PULSE_RUNTIME_PATH", m_folder.path().toLocal8Bit());
    qputenv("PULSE_SERVER", "unix:" + socket.toLocal8Bit());
    // The microphone hears whatever the speaker plays. If rewinds were allowed, the speaker would start with a delay of
    // two seconds.
    m_server.launch(u"pulseaudio"_s, {u"-n"_s, u"--daemonize=no"_s, u"--use-pid-file=no"_s, u"--exit-idle-time=-1"_s,
                                      u"--load=module-null-sink sink_name=speaker norewinds=1"_s,
                                      u"--load=module-remap-source source_name=microphone master=speaker.monitor"_s,
                                      u"--load=module-native-protocol-unix auth-anonymous=1 socket="_s + socket});
    const QDeadlineTimer limit(patience);
    while (!QFile::exists(socket)) {
        if (limit.hasExpired())
            qFatal("pulseaudio does not come up");
        QThread::msleep(5);
    }
}

Task<> SoundServer::play(QString path)
{
    QStringList arguments{path};
    // Raw files have no header, so the format has to be given. At 16000 samples a second of 2
    // bytes each, 32000 bytes last one second.
    if (path.endsWith(".raw"_L1))
        arguments << u"--raw"_s << u"--rate=16000"_s << u"--channels=1"_s << u"--format=s16le"_s;
    const ProcessResult result = co_await runProcess({u"paplay"_s, arguments});
    if (!result.succeeded())
        qFatal("%s can't be played: %s", qPrintable(path), result.errors.constData());
}

void SoundServer::unplugMicrophone()
{
    // Unloads the microphone's module by name, while the speaker and the server keep running.
    QProcess::execute(u"pactl"_s, {u"unload-module"_s, u"module-remap-source"_s});
}
