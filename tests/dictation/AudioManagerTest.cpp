#include "dictation/AudioManager.h"

#include "ai/CurrentAIService.h"
#include "dictation/overlay/RecordingOverlayController.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/Installed.h"
#include "support/ScriptedDesktop.h"
#include "support/ScriptedKeyWatcher.h"
#include "support/ScriptedMicrophone.h"
#include "support/ScriptedPasteboard.h"
#include "support/ScriptedSecretStore.h"
#include "support/ScriptedSpeechRecognizer.h"
#include "support/ScriptedWorkspace.h"
#include "support/UseModel.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
const HeldKeys chord{.hold = true, .shift = true};
} // namespace

/// The user holds the chord, says something and lets go; the scripted model makes "Hello, Anna." of everything.
class AudioManagerTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        install<SecretStore, ScriptedSecretStore>();
        install<Desktop, ScriptedDesktop>();
        keys = install<KeyWatcher, ScriptedKeyWatcher>();
        microphone = install<Microphone, ScriptedMicrophone>();
        recognizer = install<SpeechRecognizer, ScriptedSpeechRecognizer>();
        pasteboard = install<Pasteboard, ScriptedPasteboard>();
        workspace = install<Workspace, ScriptedWorkspace>();
        CurrentAIService::shared();
        manager = new AudioManager;
    }

    void SetUp() override
    {
        hold({});
        manager->cancelRecording();
        pasteboard->change({}); // ends the copying of the test before
        await(sleepFor(5ms));
        workspace->frontmost = Application{.name = u"Notes"_s};
        pasteboard->pasted.clear();
        pasteboard->selected.clear();
        pasteboard->takesPastes = true;
        server.answer("/api/generate", R"({"response": "Hello, Anna.", "done": true})");
        useModel(server);
    }

    void hold(HeldKeys held)
    {
        Q_EMIT keys->changed(held);
        await(sleepFor(1ms));
    }

    /// Half a second of it.
    static void makeSound() { Q_EMIT microphone->session->recorded(QByteArray(Microphone::sampleRate, '\1')); }

    /// Speaks while the chord is held, and lets it go.
    void dictate(const QString& text)
    {
        hold(chord);
        ASSERT_TRUE(recognizer->session);
        makeSound();
        Q_EMIT recognizer->session->heard(text);
        hold({});
        EXPECT_TRUE(recognizer->session->isFinished);
        Q_EMIT recognizer->session->ended(text);
    }

    static inline ScriptedKeyWatcher* keys;
    static inline ScriptedMicrophone* microphone;
    static inline ScriptedSpeechRecognizer* recognizer;
    static inline ScriptedPasteboard* pasteboard;
    static inline ScriptedWorkspace* workspace;
    static inline AudioManager* manager;
    HttpServer server;
};

TEST_F(AudioManagerTest, SpeechIsFormattedAndPastedOnce)
{
    dictate(u"hello anna"_s);
    EXPECT_FALSE(microphone->session && microphone->session->isRunning);
    ASSERT_TRUE(waitUntil([&] { return !pasteboard->pasted.isEmpty(); }));
    hold(chord);
    EXPECT_TRUE(waitUntil([&] { return recognizer->session; })) << "the next chord does nothing";
    EXPECT_EQ(pasteboard->pasted, QStringList{u"Hello, Anna."_s});
}

TEST_F(AudioManagerTest, WithoutWordsNothingHappensAndAnImageStaysOnTheClipboard)
{
    const Pasteboard::Contents image{{u"image/png"_s, "picture"}};
    pasteboard->now = image;
    pasteboard->selected = {{u"application/x-shape"_s, "circle"}};
    dictate({});
    EXPECT_TRUE(waitUntil([&] { return !recognizer->session; }));
    EXPECT_TRUE(waitUntil([&] { return pasteboard->now == image; }));
    EXPECT_TRUE(pasteboard->pasted.isEmpty());
}

TEST_F(AudioManagerTest, WhoLetGoTooSoonTriesAgainAtOnce)
{
    for (const HeldKeys held : {chord, HeldKeys{}, chord})
        Q_EMIT keys->changed(held);
    ASSERT_TRUE(recognizer->session);
    EXPECT_FALSE(recognizer->session->isFinished) << "the recogniser of the first try holds up the second";
    hold({});

    dictate({});
    hold(chord);
    EXPECT_TRUE(recognizer->session) << "the copying of the first try holds up the second";
}

TEST_F(AudioManagerTest, CancelledMeansCancelled)
{
    HttpServer slow;
    slow.on("/api/generate").pause(100ms).send(R"({"response": "Late.", "done": true})").finish();
    useModel(slow);
    dictate(u"hello anna"_s);
    ASSERT_TRUE(slow.waitForRequests(2));
    Q_EMIT RecordingOverlayController::shared().cancelled();
    EXPECT_TRUE(slow.waitUntilLeft());
    await(sleepFor(50ms));
    EXPECT_TRUE(pasteboard->pasted.isEmpty());

    hold(chord);
    EXPECT_TRUE(recognizer->session) << "the next chord does nothing";
    manager->cancelRecording();
    EXPECT_TRUE(waitUntil([&] { return !recognizer->session && !microphone->session; }));
}

TEST_F(AudioManagerTest, AnUnknownLanguageAndABrokenMicrophoneAreToldInWords)
{
    QString message;
    const QObject scope;
    QObject::connect(manager, &AudioManager::failed, &scope, [&](const QString& text) { message = text; });
    recognizer->languages.clear();
    hold(chord);
    EXPECT_FALSE(recognizer->session);
    EXPECT_FALSE(std::exchange(message, {}).isEmpty());
    hold({});

    recognizer->languages = {u"en-US"_s};
    hold(chord);
    makeSound();
    Q_EMIT microphone->session->failed(u"It was unplugged."_s);
    EXPECT_EQ(message, u"It was unplugged."_s) << "told only after the recogniser has ended";
    EXPECT_TRUE(recognizer->session->isFinished);
    Q_EMIT recognizer->session->ended(u"hello"_s);
    EXPECT_TRUE(waitUntil([&] { return pasteboard->pasted == QStringList{u"Hello, Anna."_s}; }));
}
