#pragma once

#include "platform/Microphone.h"

#include <QPointer>

/// A recording in which a test speaks by emitting `recorded`, and which it breaks by emitting `failed`.
class ScriptedMicrophoneSession : public MicrophoneSession
{
public:
    bool isRunning = true;

    void stop() override { isRunning = false; }
};

class ScriptedMicrophone : public Microphone
{
public:
    /// The last recording; null once it is destroyed.
    QPointer<ScriptedMicrophoneSession> session;
    QString whatIsWrong;

    Task<QString> problem() override { co_return QString(whatIsWrong); }

    std::unique_ptr<MicrophoneSession> begin() override
    {
        auto created = std::make_unique<ScriptedMicrophoneSession>();
        session = created.get();
        return created;
    }
};
