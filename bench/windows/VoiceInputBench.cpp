#include "BenchApplication.h"
#include "chat/explanation/FollowUpRow.h"
#include "chat/window/composer/VoiceInputButton.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/Recordings.h"
#include "support/ScriptedMicrophone.h"
#include "Timing.h"

#include <cstdio>

// How long it takes to send a spoken question once the speaker has paused long enough.
int main(int argc, char* argv[])
{
    const BenchApplication application(argc, argv);
    auto* const microphone = install<Microphone, ScriptedMicrophone>();
    FollowUpRow row;
    std::optional<Clock::time_point> sent;
    QObject::connect(&row, &FollowUpRow::asked, [&] { sent = Clock::now(); });
    const QByteArray speech = Recordings::sentence(880);
    const QByteArray step = Recordings::silence(20);
    const auto speak = [&] {
        sent.reset();
        row.findChild<VoiceInputButton*>()->click();
        for (qsizetype start = 0; start < speech.size(); start += step.size()) {
            Q_EMIT microphone->session->recorded(speech.mid(start, step.size()));
            await(sleepFor(20ms));
        }
    };

    // Find out how long that pause has to be. The samples come slowly, so that the speech recognizer keeps up.
    speak();
    await(sleepFor(5s));
    int steps = 0;
    for (; !sent && steps < 200; ++steps) {
        Q_EMIT microphone->session->recorded(step);
        await(sleepFor(300ms));
    }

    std::vector<double> waits;
    for (int round = 0; round < 5; ++round) {
        speak();
        Clock::time_point paused;
        for (int i = 0; i < steps && !sent; ++i) {
            paused = Clock::now();
            Q_EMIT microphone->session->recorded(step);
            await(sleepFor(20ms));
        }
        if (!waitUntil([&] { return sent.has_value(); }))
            return 1;
        waits.push_back(milliseconds(*sent - paused));
    }
    std::printf("pause after the recording's end: %d ms; from there to the question: %.0f ms\n", steps * 20,
                median(waits));
}
