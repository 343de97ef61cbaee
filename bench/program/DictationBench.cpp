/*
 * Measures ten dictations against a model server that answers at once, then the wake-ups of the
 * idle program. In each round the chord is pressed, `pactl` reports the recording stream, a
 * recording is played and the keys are released. The server's handler stamps `asked` and the field
 * stamps `pasteTime`, which splits the wait after the release into two parts.
 */
#include "BenchApplication.h"
#include "e2e/Program.h"
#include "Field.h"
#include "ProcessUse.h"
#include "support/Await.h"
#include "support/Fingers.h"
#include "support/HttpServer.h"
#include "support/Recordings.h"
#include "support/SoundServer.h"

#include <cstdio>

using namespace Qt::StringLiterals;

// DictationBench [SECONDS]: how long users wait for a dictation, and how often Quorin wakes up when nobody dictates.
// Run it under tests/support/with-x.
int main(int argc, char* argv[])
{
    // `atoi` returns 0 for text that isn't a number, so the idle measurement then lasts no time.
    const int seconds = argc > 1 ? atoi(argv[1]) : 30;
    SoundServer sound;
    const BenchApplication application(argc, argv);
    HttpServer model;
    Clock::time_point asked;
    model.answer("/api/generate", [&](const HttpServer::Request&) -> QByteArray {
        asked = Clock::now();
        return R"({"response": "Go forward ten meters.", "done": true})";
    });
    QProcess tray; // without a tray, Quorin looks for one every two seconds
    tray.start(u"tint2"_s);
    Program quorin;
    quorin.useOllama(model.url(), {{u"useEnglishSpeechRecognition"_s, true}});
    quorin.start();
    await(sleepFor(2s));

    QProcess recordings;
    recordings.start(u"pactl"_s, {u"subscribe"_s});
    recordings.waitForStarted();
    Field field;
    field.show();
    await(sleepFor(500ms));

    Fingers fingers;
    std::vector<double> toMicrophone;
    std::vector<double> toModel;
    std::vector<double> toPaste;
    for (int round = 0; round < 10; ++round) {
        field.setPlainText(u"Copied first"_s);
        field.selectAll();
        field.pasteTime.reset();
        // Drops events left over from the last round, as an old 'new' would end the wait below too
        // early.
        recordings.readAll();
        const auto pressed = Clock::now();
        fingers.press({"Control_R", "Shift_L"});
        while (!recordings.readAll().contains("'new' on source-output"))
            await(happened(&recordings, &QProcess::readyRead, 10s));
        toMicrophone.push_back(milliseconds(Clock::now() - pressed));

        await(sound.play(Recordings::goForward));
        const auto releaseTime = Clock::now();
        fingers.release();
        while (!field.pasteTime)
            await(sleepFor(1ms));
        // If the question comes 300 ms after the release and the paste after 340 ms, the parts are
        // 300 and 40 ms.
        toModel.push_back(milliseconds(asked - releaseTime));
        toPaste.push_back(milliseconds(*field.pasteTime - asked));
        await(sleepFor(1s));
    }
    printf("chord to microphone: %.0f ms, the first time %.0f ms\n", median(toMicrophone), toMicrophone.front());
    // The total is the sum of two medians, which can differ a little from the median of the sums.
    printf("release to paste: %.0f ms, of them %.0f ms to the question to the model\n",
           median(toModel) + median(toPaste), median(toModel));

    await(sleepFor(35s)); // until the last idle worker threads have ended
    const ProcessUse before = ProcessUse::of(quorin.processId());
    await(sleepFor(std::chrono::seconds(seconds)));
    printf("wake-ups in %d s without a dictation: %s\n", seconds,
           qPrintable(ProcessUse::of(quorin.processId()).wakeUpsSince(before)));
    for (QProcess* helper : {&recordings, &tray}) {
        helper->kill();
        helper->waitForFinished();
    }
}
