#include "platform/linux/microphone/LinuxMicrophone.h"

#include "base/process/Process.h"
#include "platform/linux/microphone/RecordingProcess.h"

using namespace Qt::StringLiterals;

std::unique_ptr<Microphone> Microphone::forThisDesktop()
{
    return std::make_unique<LinuxMicrophone>();
}

Task<QString> LinuxMicrophone::problem()
{
    try {
        const ProcessResult source = co_await runProcess({u"pactl"_s, {u"get-default-source"_s}}, {.limit = 5s});
        if (!source.succeeded())
            co_return qtTrId("microphone.unusable");
        // If there's no microphone, the sound server offers to record the speakers.
        co_return source.output.trimmed().endsWith(".monitor") ? qtTrId("microphone.missing") : QString();
    } catch (const ProcessError&) {
        co_return qtTrId("microphone.recorderMissing");
    }
}

std::unique_ptr<MicrophoneSession> LinuxMicrophone::begin()
{
    return std::make_unique<RecordingProcess>();
}
