#pragma once

#include "base/Task.h"
#include "platform/Service.h"

#include <QObject>

/// One recording, which lasts as long as this object. There can be several at the same time.
class MicrophoneSession : public QObject
{
    Q_OBJECT

public:
    /// Turns off the microphone. Everything recorded until then is passed on before this returns, and nothing
    /// afterward.
    virtual void stop() = 0;

Q_SIGNALS:
    /// 16-bit samples of a single channel.
    void recorded(const QByteArray& samples);
    /// The recording has stopped unexpectedly, or never started. The message is for the user.
    void failed(const QString& message);
};

class Microphone : public Service<Microphone>
{
public:
    static constexpr int sampleRate = 16000;

    static std::unique_ptr<Microphone> forThisDesktop();
    virtual ~Microphone() = default;

    /// A message for the user if recording isn't possible now. Otherwise, it's empty. Doesn't record anything.
    virtual Task<QString> problem() = 0;
    /// Starts to record.
    virtual std::unique_ptr<MicrophoneSession> begin() = 0;
};
