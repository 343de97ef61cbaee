/*
 * Alternates dictations and spoken questions in one long-running instance and prints its resource
 * use at intervals. `Speaker` plays the user: it holds the chord, plays a recording, and waits for
 * a visible result, a paste or the chat window. A step that doesn't happen in time ends the whole
 * run through `require`.
 */
#include "base/process/Process.h"
#include "e2e/Program.h"
#include "Field.h"
#include "platform/Workspace.h"
#include "ProcessUse.h"
#include "Session.h"
#include "support/Await.h"
#include "support/Fingers.h"
#include "support/Recordings.h"
#include "support/SoundServer.h"

#include <cstdio>

using namespace Qt::StringLiterals;

// EnduranceBench [ROUNDS]: the program's memory, threads, and open files with every feature on, while dictations and
// spoken questions take turns. The keys, the speech recognizer, and the pasting are real. 500 rounds take 40 minutes.
namespace {
void require(bool hasHappened, const char* what)
{
    // `qFatal` aborts the process, so no round is counted after a failed one.
    if (!hasHappened)
        qFatal("Waited in vain for %s", what);
}

/// A user who dictates in an editor. Quorin reads the editor's window for its prompts.
class Speaker
{
public:
    Speaker(SoundServer& sound, const HttpServer& model) : m_sound(sound), m_model(model)
    {
        m_editor.show();
        bringEditorToFront();
        output(u"xdotool"_s, {u"set_window"_s, u"--class"_s, u"kate"_s, QString::number(m_editor.winId())});
    }

    void dictate()
    {
        m_editor.setPlainText(u"The harbour opens at nine\n"_s);
        // Without the reset, the paste of an earlier dictation would satisfy the wait below.
        m_editor.pasteTime.reset();
        say(Recordings::goForward);
        require(waitUntil([&] { return m_editor.pasteTime.has_value(); }), "the paste");
    }

    void ask()
    {
        const auto prompts = [&] {
            return std::ranges::count(m_model.requests(), "/api/generate", &HttpServer::Request::path);
        };
        // Counted before speaking, since the request can arrive as soon as the keys are released.
        const auto before = prompts();
        say(u"tests/e2e/question.raw"_s);
        // A new prompt alone isn't enough: the chat also has to take the front from the editor.
        require(waitUntil([&] { return prompts() > before && !isEditorInFront(); }), "the chat");
    }

private:
    bool isEditorInFront() const
    {
        // Without a frontmost window this is false, which `ask` takes as the editor having lost
        // the front.
        const std::optional<Application> front = Workspace::shared().frontmostApplication();
        return front && front->window == m_editor.winId();
    }

    void bringEditorToFront()
    {
        // Each check asks for activation again, so a request that the window manager ignored is
        // repeated.
        require(waitUntil([&] {
                    output(u"xdotool"_s, {u"windowactivate"_s, QString::number(m_editor.winId())});
                    return isEditorInFront();
                }),
                "the editor");
    }

    void say(const QString& recording)
    {
        // The round before may have left the chat in front.
        bringEditorToFront();
        m_fingers.press({"Control_R", "Shift_L"});
        // Playback must not start before the program records, or the first words would be missing.
        require(waitUntil([] {
                    return await(runProcess({u"pactl"_s, {u"list"_s, u"source-outputs"_s}})).output.contains("Quorin");
                }),
                "the microphone");
        await(m_sound.play(recording));
        m_fingers.release();
    }

    SoundServer& m_sound;
    // Both references have to outlive the speaker, which `main` ensures by creating it last.
    const HttpServer& m_model;
    Field m_editor;
    Fingers m_fingers;
};
} // namespace

int main(int argc, char* argv[])
{
    Session session(argc, argv);
    const int rounds = argc > 1 ? atoi(argv[1]) : 500;
    SoundServer sound;
    session.switchEverythingOn();
    ServerProcess tray, quorin;
    tray.launch(u"tint2"_s, {});
    // Requests that were made before the launch must not pass for the sign that the program has
    // started.
    const size_t requests = session.model().requests().size();
    quorin.launch(QCoreApplication::applicationDirPath() + u"/../src/quorin"_s, {u"--at-login"_s});
    require(session.model().waitForRequests(requests + 1), "the start");

    Speaker speaker(sound, session.model());
    for (int round = 1; round <= rounds; ++round) {
        // Odd rounds dictate and even ones ask, so 500 rounds are 250 of each.
        round % 2 ? speaker.dictate() : speaker.ask();
        await(sleepFor(500ms));
        // Reports come every 50 rounds and after the last: with 120 rounds, after 50, 100, and
        // 120.
        if (round % 50 != 0 && round != rounds)
            continue;
        await(sleepFor(35s)); // idle worker threads end after 30
        const ProcessUse use = ProcessUse::of(quorin.processId());
        printf("after %d: %.1f MB, of them %.1f MB its own; %lld threads, %lld open files\n", round, use.megabytes,
               use.ownMegabytes, use.threads.size(), use.openFiles);
        // Output to a file or pipe is buffered, and an abort in a later round would lose it.
        fflush(stdout);
    }
    quorin.terminate();
    await(happened(&quorin, &QProcess::finished, 30s));
}
