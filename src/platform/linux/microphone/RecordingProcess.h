#pragma once

#include "platform/Microphone.h"

#include <QProcess>

/// Records with PulseAudio's own recorder. Because that's a separate process, it doesn't slow down Quorin's start,
/// leaves nothing behind, and a sound server that hangs can't block anything else.
class RecordingProcess : public MicrophoneSession
{
public:
    RecordingProcess();
    ~RecordingProcess() override;

    void stop() override;

private:
    void end();
    void fail(const QString& message);
    void reportLastError();
    void emitSamples();
    void readErrors();

    /// Not a child object, because one of its signals may lead to the end of this object.
    QProcess* const m_process = new QProcess;
    QByteArray m_lastError;
    /// If no samples arrive in this time, the recording has failed.
    SingleShotTimer m_sampleTimeout;
};
