#pragma once

#include "platform/Service.h"

#include <QObject>

/// Hears the user, from `start` to `stop`.
class Microphone : public QObject, public Service<Microphone>
{
    Q_OBJECT

public:
    static constexpr int sampleRate = 16000;

    static std::unique_ptr<Microphone> forThisDesktop();

    virtual bool isAvailable() const = 0;
    virtual void start() = 0;
    /// What was heard until then still comes before this returns; nothing comes afterwards.
    virtual void stop() = 0;

Q_SIGNALS:
    /// One channel of 16-bit samples.
    void recorded(const QByteArray& samples);
    /// It has stopped by itself. The message is for the user.
    void failed(const QString& message);
};
