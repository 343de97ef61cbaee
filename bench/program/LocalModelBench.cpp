#include "ai/backends/ollama/OllamaService.h"
#include "BenchApplication.h"
#include "e2e/Program.h"
#include "Field.h"
#include "support/Await.h"
#include "support/Fingers.h"
#include "support/Recordings.h"
#include "support/SoundServer.h"

#include <cstdio>

using namespace Qt::StringLiterals;

namespace {
/// Quorin on a laptop with this much free memory, in GiB.
struct Laptop
{
    explicit Laptop(const QString& memory)
    {
        ollama.start(u"python3"_s, {u"bench/program/slow-ollama.py"_s, memory});
        const QString url = u"http://127.0.0.1:"_s + nextLine().trimmed();
        model = std::make_unique<OllamaService>(url, u"llama3.2"_s);
        quorin.useOllama(url, {{u"useEnglishSpeechRecognition"_s, true},
                               {u"automationEnabled"_s, true},
                               {u"automationCalendarEnabled"_s, true}});
        quorin.start();
        field.show();
        await(sleepFor(3s));
    }
    ~Laptop()
    {
        ollama.kill();
        ollama.waitForFinished();
    }

    QString nextLine()
    {
        while (!ollama.canReadLine())
            await(happened(&ollama, &QProcess::readyRead, 1s));
        return QString::fromUtf8(ollama.readLine());
    }

    /// Returns how long the user waits for the text after they've finished speaking.
    double dictate(SoundServer& sound, int sentences)
    {
        await(model->unload()); // as Ollama does after five minutes
        output(u"xdotool"_s, {u"windowactivate"_s, u"--sync"_s, QString::number(field.winId())});
        field.pasteTime.reset();
        Fingers fingers;
        fingers.press({"Control_R", "Shift_L"});
        await(sleepFor(500ms));
        for (int i = 0; i < sentences; ++i)
            await(sound.play(Recordings::goForward));
        const auto releaseTime = Clock::now();
        fingers.release();
        while (!field.pasteTime)
            await(sleepFor(10ms));
        return milliseconds(*field.pasteTime - releaseTime) / 1000;
    }

    /// Returns how long the chat needs for a request that takes five seconds to type.
    double ask(const QString& request)
    {
        await(model->unload());
        ollama.readAll();
        Fingers fingers;
        fingers.press({"Control_R", "Control_L"});
        fingers.release();
        await(sleepFor(1s));
        output(u"xdotool"_s, {u"type"_s, u"--delay"_s, QString::number(5000 / request.size()), request + u'\r'});
        const auto requestTime = Clock::now();
        nextLine();
        return milliseconds(Clock::now() - requestTime) / 1000;
    }

    QProcess ollama;
    std::unique_ptr<OllamaService> model;
    Program quorin;
    Field field;
};
} // namespace

// LocalModelBench: how long users of an ordinary laptop wait for a model on it. Run it under tests/support/with-x, in
// the root of the repository.
int main(int argc, char* argv[])
{
    setlinebuf(stdout);
    SoundServer sound;
    const BenchApplication application(argc, argv);
    const QString request = u"Add lunch with Tom to my calendar"_s;
    {
        Laptop laptop(u"5.2"_s);
        printf("dictation after a break, 11 s of speech: %.1f s\n", laptop.dictate(sound, 4));
        printf("dictation after a break, 5 s of speech: %.1f s\n", laptop.dictate(sound, 2));
        printf("\"%s\": %.1f s\n", qPrintable(request), laptop.ask(request));
    }
    Laptop laptop(u"4"_s);
    printf("the same with 4 GB free: %.1f s", laptop.ask(request));
    printf(", and a dictation after it: %.1f s\n", laptop.dictate(sound, 2));
}
