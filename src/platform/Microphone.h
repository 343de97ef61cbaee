#pragma once

#include "base/Task.h"
#include "platform/Service.h"

#include <QObject>

/// One recording, for as long as this object lives. Others may run beside it.
class MicrophoneSession : public QObject
{
    Q_OBJECT

public:
    /// Releases the microphone. What was heard until then still comes before this returns; nothing comes afterwards.
    virtual void stop() = 0;

Q_SIGNALS:
    /// One channel of 16-bit samples.
    void recorded(const QByteArray& samples);
    /// It has stopped by itself, or never began. The message is for the user.
    void failed(const QString& message);
};

class Microphone : public Service<Microphone>
{
public:
    static constexpr int sampleRate = 16000;

    static std::unique_ptr<Microphone> forThisDesktop();
    virtual ~Microphone() = default;

    /// Why nothing could be recorded now, for the user; empty when it can. Records nothing itself.
    virtual Task<QString> problem() = 0;
    /// Starts to record.
    virtual std::unique_ptr<MicrophoneSession> begin() = 0;
};
