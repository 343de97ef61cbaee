#pragma once

#include "base/Task.h"
#include "support/ServerProcess.h"

#include <QTemporaryDir>

/// A sound server with one microphone, which hears what a test plays and silence otherwise. This process and those that
/// it starts use it from now on.
class SoundServer
{
public:
    SoundServer();

    /// Speaks a WAV file, or a raw one of 16-bit samples at 16 kHz, into the microphone; ends when it is through.
    Task<> play(QString path);

    void unplugMicrophone();
    void hang() { m_server.hang(); }
    void end() { m_server.end(); }

private:
    QTemporaryDir m_folder;
    ServerProcess m_server;
};
