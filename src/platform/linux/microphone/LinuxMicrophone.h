#pragma once

#include "platform/Microphone.h"

/// Records through the sound server, which is PulseAudio or PipeWire.
class LinuxMicrophone : public Microphone
{
public:
    Task<QString> problem() override;
    std::unique_ptr<MicrophoneSession> begin() override;
};
