#include "platform/linux/LinuxMicrophone.h"

#include "platform/linux/RecordingProcess.h"

std::unique_ptr<Microphone> Microphone::forThisDesktop()
{
    return std::make_unique<LinuxMicrophone>();
}

std::unique_ptr<MicrophoneSession> LinuxMicrophone::begin()
{
    return std::make_unique<RecordingProcess>();
}
