#pragma once

#include "platform/Microphone.h"

#include <QPointer>

/// A recording. A test speaks by emitting `recorded`, and interrupts it by emitting `failed`.
class ScriptedMicrophoneSession : public MicrophoneSession
{
public:
    bool isRunning = true;

    void stop() override { isRunning = false; }
};

class ScriptedMicrophone : public Microphone
{
public:
    /// The last recording. Null if it no longer exists.
    QPointer<ScriptedMicrophoneSession> session;
    QString problemMessage;

    Task<QString> problem() override { co_return QString(problemMessage); }

    std::unique_ptr<MicrophoneSession> begin() override
    {
        auto created = std::make_unique<ScriptedMicrophoneSession>();
        session = created.get();
        return created;
    }
};
