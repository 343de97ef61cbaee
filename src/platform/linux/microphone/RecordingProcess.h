#pragma once

#include "platform/Microphone.h"

#include <QProcess>
#include <QTimer>

/// A recording by PulseAudio's own recorder. As a process it costs the start of Quorin nothing, leaves nothing behind,
/// and a sound server that hangs can't hold up more than the recorder.
class RecordingProcess : public MicrophoneSession
{
    Q_OBJECT

public:
    RecordingProcess();
    ~RecordingProcess() override;

    void stop() override;

private:
    void end();
    void fail(const QString& message);
    void giveUp();
    void passOn();
    void readErrors();

    /// Outlives this object when that is destroyed by what it has sent.
    QProcess* const m_process = new QProcess;
    QByteArray m_lastError;
    /// Runs until the first samples come.
    QTimer m_patience;
};
