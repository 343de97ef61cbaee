#pragma once

#include "base/Task.h"
#include "support/ServerProcess.h"

#include <QTemporaryDir>

/// A sound server with one microphone, which hears what a test plays, or silence. This process, and those that it
/// starts, use it from now on.
class SoundServer
{
public:
    SoundServer();

    /// Plays a WAV file, or a raw one with 16-bit samples at 16 kHz, into the microphone. Waits until it ends.
    Task<> play(QString path);

    void unplugMicrophone();
    void hang() { m_server.hang(); }
    void end() { m_server.end(); }

private:
    QTemporaryDir m_folder;
    ServerProcess m_server;
};
