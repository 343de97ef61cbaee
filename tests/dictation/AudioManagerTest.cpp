/*
 * Plays whole dictations without hardware: scripted key, microphone and recognizer events go into
 * one AudioManager, and what it pastes, shows or reports is compared. A dictation passes from the
 * held chord through recorded sound and recognized words to the model on a local HTTP server, and
 * then to the pasteboard. The scripted services and the manager are shared by all tests, so
 * SetUp() has to end what the previous test left and reset their state. Signals act at once,
 * whereas copying, model requests and pasting need the event loop, hence the many waits.
 */
#include "dictation/AudioManager.h"

#include "ai/CurrentAIService.h"
#include "config/Settings.h"
#include "dictation/Dictation.h"
#include "dictation/overlay/RecordingOverlayController.h"
#include "dictation/PasteManager.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/Installed.h"
#include "support/OverlayButton.h"
#include "support/ScriptedDesktop.h"
#include "support/ScriptedKeyWatcher.h"
#include "support/ScriptedMicrophone.h"
#include "support/ScriptedPasteboard.h"
#include "support/ScriptedPointerWatcher.h"
#include "support/ScriptedSecretStore.h"
#include "support/ScriptedSessionLock.h"
#include "support/ScriptedSpeechRecognizer.h"
#include "support/ScriptedWorkspace.h"
#include "support/ShownAlert.h"
#include "support/UseModel.h"
#include "ui/windows/FloatingPanel.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
const HeldKeys chord{.hold = true, .shift = true};
// The margin of 100 ms makes sure that a chord held this long counts as dictation, not as a tap.
constexpr std::chrono::milliseconds longerThanAShortcut = Dictation::minHoldTime + 100ms;
} // namespace

/// The user holds the chord, says something, and releases it. The scripted model always answers "Hello, Anna."
class AudioManagerTest : public testing::Test
{
protected:
    // The scripted services have to be in place before the manager is created, or it could connect
    // to the real ones.
    static void SetUpTestSuite()
    {
        install<SecretStore, ScriptedSecretStore>();
        install<Desktop, ScriptedDesktop>();
        keys = install<KeyWatcher, ScriptedKeyWatcher>();
        microphone = install<Microphone, ScriptedMicrophone>();
        recognizer = install<SpeechRecognizer, ScriptedSpeechRecognizer>();
        pasteboard = install<Pasteboard, ScriptedPasteboard>();
        install<PointerWatcher, ScriptedPointerWatcher>();
        lock = install<SessionLock, ScriptedSessionLock>();
        workspace = install<Workspace, ScriptedWorkspace>();
        CurrentAIService::shared();
        manager = new AudioManager;
    }

    void SetUp() override
    {
        hold({});
        // Canceling ends just the dictation that the overlay shows, so several may be needed if
        // sentences were still waiting.
        while (manager->isBusy()) {
            manager->cancelRecording();
            turnEventLoop();
        }
        pasteboard->change({}); // ends the copying from the previous test
        turnEventLoop();
        workspace->frontmost = Application{.name = u"Notes"_s};
        pasteboard->pasted.clear();
        pasteboard->selected.clear();
        pasteboard->acceptsPastes = true;
        server.answer("/api/generate", R"({"response": "Hello, Anna.", "done": true})");
        useModel(server);
        recognizer->languages = {u"en-US"_s};
        keys->lastTypedTime = {};
        // The manager outlives the test, but the scope doesn't. Using it as the context ends the
        // connection before the captured members are gone.
        QObject::connect(manager, &AudioManager::failed, &scope, [this](const QString& text, bool hasWords) {
            alerts << text;
            hadWords = hasWords;
        });
    }

    // Empty keys mean that everything is released. Turning the event loop lets work that was
    // queued by the change run before the test goes on.
    void hold(HeldKeys held)
    {
        Q_EMIT keys->changed(held);
        turnEventLoop();
    }

    void holdTheChord()
    {
        Q_EMIT keys->changed(chord);
        await(sleepFor(longerThanAShortcut));
    }

    // The watcher emits the same signal for clicks. The time of the last typed key tells them
    // apart, so it has to be set first.
    static void pressKey()
    {
        keys->lastTypedTime = std::chrono::steady_clock::now();
        Q_EMIT keys->otherPressed();
    }

    /// Half a second of sound, and a moment of silence.
    static void makeSound()
    {
        // A sample takes two bytes, so as many bytes as the sample rate are half a second. The
        // silence after it matters: without it, recording goes on for a moment after the release,
        // and dictate() couldn't expect a finished session.
        Q_EMIT microphone->session->recorded(QByteArray(Microphone::sampleRate, '\1'));
        Q_EMIT microphone->session->recorded(QByteArray(640, '\0'));
    }

    /// Speaks while the chord is held, and then releases it.
    void dictate(const QString& text)
    {
        holdTheChord();
        ASSERT_TRUE(recognizer->session);
        makeSound();
        Q_EMIT recognizer->session->heard(text);
        hold({});
        EXPECT_TRUE(recognizer->session->isFinished);
        // The scripted recognizer never ends by itself, so the final text is sent here, after the
        // release.
        Q_EMIT recognizer->session->ended(text);
    }

    static inline ScriptedKeyWatcher* keys;
    static inline ScriptedMicrophone* microphone;
    static inline ScriptedSpeechRecognizer* recognizer;
    static inline ScriptedPasteboard* pasteboard;
    static inline ScriptedSessionLock* lock;
    static inline ScriptedWorkspace* workspace;
    static inline AudioManager* manager;
    HttpServer server;
    QStringList alerts;
    bool hadWords = false; ///< before the last alert
    QObject scope;
};

TEST_F(AudioManagerTest, PastesFormattedSpeechOnce)
{
    dictate(u"hello anna"_s);
    EXPECT_FALSE(microphone->session && microphone->session->isRunning);
    ASSERT_TRUE(waitUntil([&] { return !pasteboard->pasted.isEmpty(); }));
    // Starts another dictation before counting, which shows that the first has ended, and gives a
    // second paste time to appear. The model's "Hello, Anna." is pasted as "Hello Anna,".
    hold(chord);
    EXPECT_TRUE(waitUntil([&] { return recognizer->session; })) << "the shortcut stopped working";
    EXPECT_EQ(pasteboard->pasted, QStringList{u"Hello Anna,"_s});
}

TEST_F(AudioManagerTest, ShowsTheLastWordsAfterTheKeysAreReleased)
{
    holdTheChord();
    makeSound();
    // These provisional words must be replaced by the final ones, even though the keys are already
    // released by then.
    Q_EMIT recognizer->session->heard(u"who is bringing the king"_s);
    hold({});
    Q_EMIT recognizer->session->ended(u"Who is bringing the cake?"_s);
    EXPECT_TRUE(overlayShows(uR"("Who is bringing the cake?")"_s));
}

TEST_F(AudioManagerTest, LeavesTheClipboardUnchangedAfterSilence)
{
    const Pasteboard::Contents image{{u"image/png"_s, "picture"}};
    pasteboard->clipboard = image;
    // Something is selected, so it is copied when dictation begins. The image has to be back on
    // the clipboard afterwards, although nothing was said.
    pasteboard->selected = {{u"application/x-shape"_s, "circle"}};
    dictate({});
    EXPECT_TRUE(waitUntil([&] { return !recognizer->session; }));
    EXPECT_TRUE(waitUntil([&] { return pasteboard->clipboard == image; }));
    EXPECT_TRUE(pasteboard->pasted.isEmpty());
}

TEST_F(AudioManagerTest, CanRestartDictationImmediately)
{
    // Emits the changes without turning the event loop, so the second press arrives before
    // anything queued by the first has run.
    for (const HeldKeys held : {chord, HeldKeys{}, chord})
        Q_EMIT keys->changed(held);
    ASSERT_TRUE(recognizer->session);
    EXPECT_FALSE(recognizer->session->isFinished) << "the first attempt's recognizer blocks the second";
    hold({});

    dictate({});
    turnEventLoop();
    hold(chord);
    EXPECT_TRUE(recognizer->session) << "copying for the first attempt blocks the second";
}

TEST_F(AudioManagerTest, RetriesCanBeCanceled)
{
    Q_EMIT PasteManager::shared().retryRequested({.text = u"hello anna"_s, .purpose = Transcript::Purpose::text});
    // Follows the request immediately, so the retry has to be cancelable before its answer has
    // arrived.
    Q_EMIT RecordingOverlayController::shared().cancelled();
    EXPECT_TRUE(staysSo([&] { return pasteboard->pasted.isEmpty(); }, 50ms));
}

TEST_F(AudioManagerTest, KeepsTheWordsIfQuorinQuitsDuringADictation)
{
    QList<Transcript> kept;
    QObject::connect(&PasteManager::shared(), &PasteManager::heard, &scope,
                     [&](const Transcript& transcript) { kept << transcript; });
    manager->saveWords();
    holdTheChord();
    makeSound();
    manager->saveWords();
    EXPECT_TRUE(kept.isEmpty()) << "nothing has been said";
    Q_EMIT recognizer->session->heard(u"hello anna"_s);
    // Another window comes to the front as the session ends. The words must keep the application
    // in which they were dictated, so Notes is expected below.
    workspace->frontmost = Application{.name = u"Logout"_s};
    manager->saveWords();
    ASSERT_EQ(kept.size(), 1);
    EXPECT_EQ(kept.first().text, u"hello anna"_s);
    EXPECT_EQ(kept.first().target.value_or(Application()).name, u"Notes"_s);
}

TEST_F(AudioManagerTest, CancelingKeepsTheWordsAndTheClipboard)
{
    QStringList kept; // in the clipboard history
    QObject::connect(&PasteManager::shared(), &PasteManager::heard, &scope, [&](const Transcript& transcript) {
        EXPECT_EQ(transcript.target, workspace->frontmost) << "it may be excluded from the history";
        kept << transcript.text;
    });
    pasteboard->change(ScriptedPasteboard::ofText(u"an address"_s));
    HttpServer slow;
    // Answers late enough that the dictation is canceled while the request is under way. The
    // connection then has to be closed, and "Late." never pasted.
    slow.on("/api/generate").pause(100ms).send(R"({"response": "Late.", "done": true})").finish();
    useModel(slow);
    dictate(u"hello anna"_s);
    ASSERT_TRUE(slow.waitForRequests(2));
    Q_EMIT RecordingOverlayController::shared().cancelled();
    EXPECT_TRUE(slow.waitUntilDisconnected());
    EXPECT_TRUE(staysSo([&] { return pasteboard->pasted.isEmpty(); }, 50ms));

    // It also works while the speech recognizer is still busy with the last words.
    holdTheChord();
    ASSERT_TRUE(recognizer->session) << "the shortcut stopped working";
    makeSound();
    Q_EMIT recognizer->session->heard(u"hello"_s);
    hold({});
    Q_EMIT RecordingOverlayController::shared().cancelled();
    EXPECT_TRUE(waitUntil([&] { return !recognizer->session && !microphone->session; }));
    EXPECT_EQ(kept, (QStringList{u"hello anna"_s, u"hello"_s}));
    EXPECT_EQ(await(pasteboard->text()), u"an address"_s);
}

TEST_F(AudioManagerTest, DoesNotListenWhileLocked)
{
    QObject::connect(manager, &AudioManager::commandWindowRequested, &scope, [] { ADD_FAILURE() << "opened a panel"; });
    lock->isScreenLocked = true;
    hold(chord);
    hold({});
    // The other combination is tried too, since it must not open the command window on a locked
    // screen.
    hold({.hold = true, .control = true});
    hold({});
    EXPECT_FALSE(recognizer->session || microphone->session);
    lock->isScreenLocked = false;
    hold(chord);
    EXPECT_TRUE(microphone->session);
}

TEST_F(AudioManagerTest, AppliesANewHoldKeyImmediately)
{
    // The setting has to reach the key watcher without a restart, and before set() returns.
    Settings::shared().holdKey.set(u"Menu"_s);
    EXPECT_EQ(keys->holdKey, u"Menu"_s);
}

TEST_F(AudioManagerTest, IgnoresQuickShortcutsAndTaps)
{
    pasteboard->selected = ScriptedPasteboard::ofText(u"three words"_s);
    // Counts the changes of the clipboard, because copying the selection and restoring it would
    // leave the same content but a higher number.
    const int changes = pasteboard->changeCount();
    QObject::connect(manager, &AudioManager::recordingStarted, &scope, [] { ADD_FAILURE() << "showed the overlay"; });
    RecordingOverlayController::shared().showOffer(u"hello anna"_s, u"Write It as Text"_s, [] {});
    for (const bool isShortcut : {true, false}) {
        // Recording begins with the press, when it isn't known yet whether a dictation follows.
        // Everything visible has to wait until the chord was held long enough.
        Q_EMIT keys->changed(chord);
        ASSERT_TRUE(microphone->session) << "the first words would be lost";
        makeSound();
        if (isShortcut)
            pressKey();
        else
            Q_EMIT keys->changed({});
        // Watches for longer than the minimum hold time, so that a start which was merely delayed
        // would be noticed.
        EXPECT_TRUE(staysSo([&] { return !microphone->session && !recognizer->session; }, longerThanAShortcut));
        hold({});
    }
    EXPECT_EQ(pasteboard->changeCount(), changes);
    EXPECT_TRUE(std::ranges::any_of(QApplication::topLevelWidgets(), &QWidget::isVisible)) << "the offer disappeared";
    RecordingOverlayController::shared().hideOverlay();
}

TEST_F(AudioManagerTest, MeasuresTheHoldTimeWhileTheComputerIsBusy)
{
    const auto hold = [](std::chrono::milliseconds duration) {
        Q_EMIT keys->changed(chord);
        makeSound();
        // The release carries its own time, so the hold is measured between the events and not by
        // when they are handled. Half the minimum counts as a tap although both calls take equally
        // long here.
        Q_EMIT keys->changed({}, std::chrono::steady_clock::now() + duration);
    };
    hold(Dictation::minHoldTime / 2);
    EXPECT_FALSE(recognizer->session);
    hold(longerThanAShortcut);
    ASSERT_TRUE(recognizer->session);
    Q_EMIT recognizer->session->ended(u"hello anna"_s);
    EXPECT_TRUE(waitUntil([] { return !pasteboard->pasted.isEmpty(); }));
}

TEST_F(AudioManagerTest, SendsSelectedTextAndRestoresTheClipboard)
{
    const Pasteboard::Contents kept = ScriptedPasteboard::ofText(u"kept"_s);
    pasteboard->clipboard = kept;
    pasteboard->selected = ScriptedPasteboard::ofText(u"int answer;"_s);
    workspace->frontmost->kind = ApplicationKind::editor;
    const int changes = pasteboard->changeCount();
    holdTheChord();
    // The clipboard equals the kept text from the start, so that alone proves nothing. The higher
    // count shows that the selection was copied in between.
    ASSERT_TRUE(waitUntil([&] { return pasteboard->changeCount() > changes && pasteboard->clipboard == kept; }));
    makeSound();
    hold({});
    Q_EMIT recognizer->session->ended(u"rename it"_s);
    ASSERT_TRUE(waitUntil([&] { return !pasteboard->pasted.isEmpty(); }));
    EXPECT_TRUE(server.requests().back().body.contains("int answer;"));
}

TEST_F(AudioManagerTest, ShortcutsAfterReleaseDoNotCancelDictation)
{
    holdTheChord();
    makeSound();
    hold({});
    // Keeps track of the first session, as the next chord may replace the recognizer's current
    // one. The pointer becomes null if the session is deleted, which the assertion below would
    // catch.
    const QPointer<ScriptedSpeechSession> session = recognizer->session;
    hold(chord);
    Q_EMIT keys->otherPressed();
    hold({});
    ASSERT_TRUE(session);
    Q_EMIT session->ended(u"hello anna"_s);
    EXPECT_TRUE(waitUntil([&] { return !pasteboard->pasted.isEmpty(); }));
}

TEST_F(AudioManagerTest, PreservesDictatedWordsAfterAnInterruption)
{
    const auto offer = [] { return overlayButton(u"Write It as Text"_s); };
    const auto touch = [] { Q_EMIT keys->otherPressed(); };
    // After this pause a key no longer counts as part of a shortcut, so the dictation goes on.
    const auto pauseAndPressKey = [&] {
        await(sleepFor(Dictation::maxShortcutTime));
        pressKey();
    };
    const auto leftControl = [] { Q_EMIT keys->changed({.hold = true, .shift = true, .control = true}); };
    const struct
    {
        const char* name;
        QString before; ///< heard before that
        std::function<void()> happens;
        // Whether the recognizer is still listening after the interruption. If it isn't, the words
        // aren't pasted but offered with a button, and a click on it pastes them.
        bool goesOn;
        bool isPasted;
    } cases[] = {
        {"a click, or a palm on the touchpad", u"hello"_s, touch, true, true},
        {"another modifier", {}, leftControl, true, true},
        {"a shortcut", u"hello"_s, pressKey, false, false},
        {"a finger that slips", u"hello"_s, pauseAndPressKey, true, true},
    };
    for (const auto& [name, before, happens, goesOn, isPasted] : cases) {
        SCOPED_TRACE(name);
        pasteboard->pasted.clear();
        holdTheChord();
        makeSound();
        if (!before.isEmpty())
            Q_EMIT recognizer->session->heard(before);
        happens();
        ASSERT_TRUE(recognizer->session);
        EXPECT_EQ(recognizer->session->isFinished, !goesOn);
        hold({});
        Q_EMIT recognizer->session->ended(u"hello anna"_s);
        if (isPasted) {
            EXPECT_TRUE(waitUntil([] { return !pasteboard->pasted.isEmpty(); }));
            continue;
        }
        ASSERT_TRUE(waitUntil(offer));
        EXPECT_EQ(pasteboard->pasted, QStringList());
        offer()->click();
        EXPECT_TRUE(waitUntil([] { return pasteboard->pasted == QStringList{u"Hello Anna,"_s}; }));
    }
}

TEST_F(AudioManagerTest, PastesIntoAWindowClickedBeforeSpeaking)
{
    const Application chat{.name = u"Chat"_s, .window = 7001};
    const Application mail{.name = u"Mail"_s, .window = 7002};
    // A click before the first word moves the dictation to the clicked window, here 7002. After a
    // word it no longer does, and the text goes to 7001, where speaking began.
    for (const bool hasSpoken : {false, true}) {
        pasteboard->pasted.clear();
        workspace->frontmost = chat;
        holdTheChord();
        makeSound();
        if (hasSpoken)
            Q_EMIT recognizer->session->heard(u"hello"_s);
        Q_EMIT keys->otherPressed();
        workspace->frontmost = mail;
        Q_EMIT recognizer->session->heard(u"hello anna"_s);
        hold({});
        Q_EMIT recognizer->session->ended(u"hello anna"_s);
        ASSERT_TRUE(waitUntil([] { return !pasteboard->pasted.isEmpty(); }));
        EXPECT_EQ(pasteboard->lastPastedInto.window, hasSpoken ? chat.window : mail.window);
    }
}

TEST_F(AudioManagerTest, NeverReplacesWhatAClickWhileSpeakingHasSelected)
{
    enum class Selected { before, byClick, never };
    for (const Selected selected : {Selected::before, Selected::byClick, Selected::never}) {
        SCOPED_TRACE(int(selected));
        if (selected == Selected::before) // or so it seems on Wayland, where the selection is read late
            pasteboard->selected = Pasteboard::ofText(u"Dear Anna"_s);
        holdTheChord();
        makeSound();
        // Mimics a click that moves the cursor or selects something during the dictation. Pasting
        // would then replace the selected text, so it is left out unless nothing is selected.
        keys->lastMoveTime = pasteboard->lastTouchedTime = std::chrono::steady_clock::now();
        if (selected == Selected::byClick)
            pasteboard->selected = Pasteboard::ofText(u"Dear Anna"_s);
        Q_EMIT keys->otherPressed();
        hold({});
        Q_EMIT recognizer->session->ended(u"hello anna"_s);
        // Waits for the end of the dictation instead of a paste, as two of the three cases must
        // not paste at all.
        EXPECT_TRUE(waitUntil([] { return !manager->isBusy(); }));
        EXPECT_EQ(pasteboard->pasted, selected == Selected::never ? QStringList{u"Hello Anna,"_s} : QStringList());
        pasteboard->selected.clear();
    }
}

TEST_F(AudioManagerTest, PastesSentencesInOrderAndNotWhileTheUserSpeaks)
{
    HttpServer model;
    // The answer depends on the words in the request, so the order of the pasted sentences shows
    // which dictation each belongs to.
    model.answer("/api/generate", [](const HttpServer::Request& request) -> QByteArray {
        const QByteArray text = request.body.contains("hello anna") ? "Hello, Anna." : "See you.";
        return R"({"response": ")" + text + R"(", "done": true})";
    });
    useModel(model);
    const auto beginSentence = [&] {
        holdTheChord();
        makeSound();
        return recognizer->session;
    };
    const QPointer<ScriptedSpeechSession> first = beginSentence();
    hold({});
    const QPointer<ScriptedSpeechSession> second = beginSentence();
    ASSERT_TRUE(first && second && first != second);
    hold({});
    Q_EMIT second->ended(u"see you"_s); // a short sentence may be recognized before a long one
    // The user speaks again while both earlier sentences are being completed. Their answers have
    // to wait until the keys are released.
    const QPointer<ScriptedSpeechSession> third = beginSentence();
    Q_EMIT first->ended(u"hello anna"_s);
    ASSERT_TRUE(model.waitForRequests(2)); // including the one that loads the model
    EXPECT_TRUE(staysSo([] { return pasteboard->pasted.isEmpty(); }, 200ms)) << "a click could change the place";
    EXPECT_TRUE(overlayShows(qtTrId("recording.listening")));
    hold({});
    // With the keys released, the overlay returns to the oldest sentence that isn't pasted yet.
    EXPECT_TRUE(overlayShows(uR"("hello anna")"_s));
    // The third sentence is empty and must not hold up or add anything: two texts are pasted, in
    // the order in which they were spoken.
    Q_EMIT third->ended({});
    EXPECT_TRUE(waitUntil([] { return pasteboard->pasted == QStringList{u"Hello Anna,"_s, u"See you."_s}; }));
}

TEST_F(AudioManagerTest, HidesTheOverlayAfterAFailure)
{
    // This route takes every transcript and throws after a pause, so the exception comes out of a
    // suspended coroutine. It has to end in an alert, and the overlay must not stay behind.
    PasteManager::shared().setRoutes({{[](const Transcript&) { return true; },
                                       [](Transcript, std::stop_token) -> Task<bool> {
                                           co_await sleepFor(10ms), throw std::out_of_range("map::at");
                                       }}});
    dictate(u"hello anna"_s);
    EXPECT_TRUE(overlayShows(uR"("hello anna")"_s));
    ASSERT_TRUE(waitUntil(shownAlert));
    EXPECT_TRUE(waitUntil([] { return !overlayShows(uR"("hello anna")"_s); }));
    press(u"OK"_s);
    // The routes belong to a shared object and would otherwise fail the dictations of later tests.
    PasteManager::shared().setRoutes({});
}

TEST_F(AudioManagerTest, CancelsOnlyWhatTheOverlayShows)
{
    HttpServer model;
    model.on("/api/generate"); // doesn't respond
    useModel(model);
    dictate(u"hello anna"_s);
    dictate(u"see you"_s);
    ASSERT_TRUE(overlayShows(uR"("hello anna")"_s));
    // Switches to a model that answers before canceling. The second sentence is sent just when the
    // first is gone, so its request arrives at this server.
    useModel(server);
    manager->cancelRecording();
    EXPECT_TRUE(overlayShows(uR"("see you")"_s));
    EXPECT_TRUE(waitUntil([] { return pasteboard->pasted.size() == 1; }));
    EXPECT_TRUE(server.requests().back().body.contains("see you"));
}

TEST_F(AudioManagerTest, ContinuesInTheSameWindowIfAnAnswerHasJustOpened)
{
    workspace->frontmost->window = 7000;
    dictate(u"hello anna"_s);
    // A widget of this process stands for an answer that has just opened. Dictating in front of it
    // has to go on in window 7000, where the previous text went.
    const QWidget chat;
    workspace->frontmost = Application{.window = quint32(chat.winId())};
    dictate(u"hello anna"_s);
    EXPECT_TRUE(waitUntil([] { return pasteboard->pasted.size() == 2; }));
    EXPECT_EQ(pasteboard->lastPastedInto.window, 7000);
}

TEST_F(AudioManagerTest, DistinguishesMutedMicrophonesFromPauses)
{
    // One sample more than the given seconds, so that the silence is slightly longer than a limit
    // of the same length would be.
    const auto zeros = [](int seconds) {
        Q_EMIT microphone->session->recorded(QByteArray(seconds * Microphone::sampleRate * 2 + 2, '\0'));
    };
    holdTheChord();
    zeros(1);
    hold({});
    Q_EMIT recognizer->session->ended({});
    turnEventLoop();
    EXPECT_EQ(alerts, QStringList{qtTrId("microphone.silent")});
    EXPECT_FALSE(hadWords);

    holdTheChord();
    // Three seconds of zeros on either side of a sound are a pause, not a muted microphone, so the
    // number of alerts stays at one.
    zeros(3);
    makeSound();
    zeros(3);
    hold({});
    Q_EMIT recognizer->session->ended(u"hello anna"_s);
    EXPECT_TRUE(waitUntil([] { return !pasteboard->pasted.isEmpty(); }));
    EXPECT_EQ(alerts.size(), 1);
}

TEST_F(AudioManagerTest, RecordsTheEndOfAWord)
{
    holdTheChord();
    // Has no silence at its end, so the release falls into a word. The second half arrives after
    // it and must still reach the recognizer.
    const QByteArray sound(Microphone::sampleRate, '\1');
    Q_EMIT microphone->session->recorded(sound);
    hold({});
    Q_EMIT microphone->session->recorded(sound);
    EXPECT_TRUE(waitUntil([] { return recognizer->session->isFinished; }));
    EXPECT_EQ(recognizer->session->samples, sound + sound);
}

TEST_F(AudioManagerTest, ReportsSpeechThatCannotBeHeard)
{
    // There was a sound but no words, which just the overlay mentions. An alert is for a
    // microphone that delivers nothing.
    dictate({});
    EXPECT_TRUE(waitUntil([] { return overlayShows(qtTrId("recording.nothingHeard")); }));
    EXPECT_EQ(alerts, QStringList());

    holdTheChord();
    makeSound();
    // The user has pressed the headset's mute button, and continued to speak.
    Q_EMIT microphone->session->recorded(QByteArray(10 * Microphone::sampleRate * 2, '\0'));
    hold({});
    Q_EMIT recognizer->session->ended(u"hello anna"_s);
    EXPECT_TRUE(waitUntil([] { return !pasteboard->pasted.isEmpty(); }));
    EXPECT_EQ(alerts, QStringList{qtTrId("microphone.silent")});
}

TEST_F(AudioManagerTest, ReportsUnsupportedLanguagesOnlyWhenDictating)
{
    recognizer->languages.clear();
    recognizer->installCommand = u"fetch-speech english"_s;
    // Neither a tap nor a shortcut may complain about the missing language. A held chord does, but
    // not before its release, since a shortcut could still follow.
    Q_EMIT keys->changed(chord);
    hold({});
    holdTheChord();
    pressKey();
    hold({});
    holdTheChord();
    EXPECT_FALSE(recognizer->session);
    EXPECT_EQ(alerts, QStringList());
    hold({});
    ASSERT_EQ(alerts.size(), 1);
    EXPECT_TRUE(alerts[0].endsWith(recognizer->installCommand));
}

TEST_F(AudioManagerTest, ShowsHowToInstallALanguage)
{
    recognizer->installCommand = u"fetch-speech multilingual"_s;
    // The list belongs to the shared desktop, so the added language has to be removed again for
    // the tests that follow.
    QStringList& spoken = static_cast<ScriptedDesktop&>(Desktop::shared()).languages;
    spoken.prepend(u"de-DE"_s);
    holdTheChord();
    hold({});
    spoken.removeFirst();
    EXPECT_TRUE(alerts.value(0).endsWith(recognizer->installCommand));
}

TEST_F(AudioManagerTest, ReportsRecognitionFailuresAfterRelease)
{
    holdTheChord();
    makeSound();
    hold({});
    Q_EMIT recognizer->session->failed(u"Its model is damaged."_s);
    // The session also ends after its failure. Its empty result must not lead to a second alert.
    Q_EMIT recognizer->session->ended({});
    turnEventLoop();
    EXPECT_EQ(alerts, QStringList{u"Its model is damaged."_s});
}

TEST_F(AudioManagerTest, PastesWordsRecognizedBeforeAMicrophoneFailure)
{
    holdTheChord();
    makeSound();
    Q_EMIT microphone->session->failed(u"It was unplugged."_s);
    EXPECT_TRUE(recognizer->session->isFinished);
    Q_EMIT recognizer->session->ended(u"hello"_s);
    // The failure is known and the words are recognized, but neither is shown while the chord is
    // held.
    EXPECT_TRUE(staysSo([&] { return (alerts + pasteboard->pasted).isEmpty(); }, longerThanAShortcut))
        << "a shortcut could still follow";
    hold({});
    EXPECT_EQ(alerts, QStringList{u"It was unplugged."_s});
    EXPECT_TRUE(hadWords);
    EXPECT_TRUE(waitUntil([&] { return pasteboard->pasted == QStringList{u"Hello Anna,"_s}; }));

    hadWords = false;
    holdTheChord();
    makeSound();
    Q_EMIT microphone->session->failed(u"It was unplugged."_s);
    // Here the release comes before the recognizer's result, the other way round than above. The
    // words have to be pasted in this order too.
    hold({}); // the recognizer is still loading its model
    Q_EMIT recognizer->session->ended(u"hello"_s);
    EXPECT_TRUE(waitUntil([&] { return pasteboard->pasted.size() == 2; }));
    EXPECT_TRUE(hadWords);
}

TEST_F(AudioManagerTest, ClosesAnOpenPanelOnlyWhenDictating)
{
    struct Panel : FloatingPanel
    {
        Panel() { open({}, workspace->frontmost); }
    } panel;
    bool isCancelled = false;
    QObject::connect(&panel, &FloatingPanel::cancelled, [&] { isCancelled = true; });
    Q_EMIT keys->changed(chord);
    // Turns the chord into a shortcut, which must leave the panel open. The dictation below closes
    // it.
    pressKey();
    hold({});
    EXPECT_FALSE(isCancelled);

    dictate(u"hello anna"_s);
    ASSERT_TRUE(waitUntil([] { return !pasteboard->pasted.isEmpty(); }));
    EXPECT_TRUE(isCancelled);

    struct Panel again;
    // Closing the panel now cancels the very dictation that closes it. That has to stop it before
    // a target is chosen.
    QObject::connect(&again, &FloatingPanel::cancelled, manager, &AudioManager::cancelRecording);
    QObject::connect(&PasteManager::shared(), &PasteManager::targetChosen, &scope,
                     [] { ADD_FAILURE() << "read the screen for a canceled dictation"; });
    holdTheChord();
    hold({});
}
