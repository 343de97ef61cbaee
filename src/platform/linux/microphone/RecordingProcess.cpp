#include "platform/linux/microphone/RecordingProcess.h"

#include "base/Log.h"

using namespace std::chrono_literals;
using namespace Qt::StringLiterals;

namespace {

const QStringList arguments{
    u"--client-name=Quorin"_s, u"--rate=%1"_s.arg(Microphone::sampleRate),
    u"--channels=1"_s,         u"--format=s16le"_s,
    u"--latency-msec=20"_s,    u"--verbose"_s, // prints the name of the device
};

} // namespace

RecordingProcess::RecordingProcess()
{
    connect(m_process, &QProcess::readyReadStandardOutput, this, [this] {
        m_sampleTimeout.start(2s); // if the device is gone, the recorder may just wait for it to come back
        emitSamples();
    });
    connect(m_process, &QProcess::readyReadStandardError, this, &RecordingProcess::readErrors);
    connect(m_process, &QProcess::finished, this, &RecordingProcess::reportLastError);
    connect(m_process, &QProcess::errorOccurred, this, [this](QProcess::ProcessError error) {
        if (error == QProcess::FailedToStart)
            fail(qtTrId("microphone.recorderMissing"));
    });

    // A wireless headset may need two seconds to start.
    m_sampleTimeout.callOnTimeout(this, [this] {
        if (!m_process->waitForReadyRead(0)) // samples may have arrived while Quorin was busy
            reportLastError();
    });
    m_sampleTimeout.start(5s);
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert(u"LC_ALL"_s, u"C"_s); // the messages are parsed below, so they must not be translated
    m_process->setProcessEnvironment(environment);
    m_process->start(u"parec"_s, arguments, QIODevice::ReadOnly);
}

RecordingProcess::~RecordingProcess()
{
    end();
    m_process->deleteLater();
}

void RecordingProcess::stop()
{
    end();
    emitSamples();
}

void RecordingProcess::end()
{
    m_process->disconnect(this);
    m_sampleTimeout.stop();
    m_process->kill();
    m_process->waitForFinished(1000);
}

void RecordingProcess::fail(const QString& message)
{
    end();
    Q_EMIT failed(message);
}

void RecordingProcess::reportLastError()
{
    const QByteArray reason = m_lastError.trimmed().split('\n').last();
    logLine("Recording failed: "_L1 + QString::fromLocal8Bit(reason));
    fail(qtTrId("microphone.unusable"));
}

void RecordingProcess::emitSamples()
{
    // If the pipe is full, a sample may be split in two.
    const QByteArray samples = m_process->read(m_process->bytesAvailable() & ~qint64(1));
    if (samples.isEmpty())
        return;
    Q_EMIT recorded(samples);
}

void RecordingProcess::readErrors()
{
    m_lastError = m_process->readAllStandardError();
    // If there's no microphone, or it has been unplugged, the sound server offers to record the speakers.
    if (m_lastError.contains(".monitor ("))
        fail(qtTrId("microphone.missing"));
}
