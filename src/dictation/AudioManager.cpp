/*
 * Turns key changes into gestures, and gestures into dictations or signals for other windows. Each
 * dictation lives inside its own `dictate` coroutine, so several can overlap: one is being spoken
 * while earlier ones are still worked on. `m_dictations` points to all of them, and the overlay,
 * canceling, and the idle check are derived from that list.
 */
#include "dictation/AudioManager.h"

#include "base/Log.h"
#include "config/Settings.h"
#include "dictation/overlay/RecordingOverlayController.h"
#include "dictation/PasteManager.h"
#include "dictation/typed/TextInputController.h"
#include "platform/SessionLock.h"

using namespace Qt::StringLiterals;

AudioManager::AudioManager()
{
    SessionLock::shared(); // create it now, because it takes a moment to find out whether the session is locked
    KeyWatcher& watcher = KeyWatcher::shared();
    const auto setHoldKey = [&watcher] {
        const QString key = Settings::shared().holdKey();
        if (!watcher.setHoldKey(key) && watcher.isAvailable())
            logLine(u"This keyboard doesn't have the key \"%1\", which starts a dictation"_s.arg(key));
    };
    setHoldKey();
    Settings::shared().holdKey.whenChanged(this, setHoldKey);
    connect(&watcher, &KeyWatcher::changed, this, &AudioManager::trackKeys);
    // Another key makes the chord a shortcut, so releasing it must not open a window. A dictation
    // that has already begun isn't ended here, only told.
    connect(&watcher, &KeyWatcher::otherPressed, this, [this] {
        m_gestures.interrupt();
        if (m_heldDictation)
            m_heldDictation->noteOtherKey();
    });
    connect(&RecordingOverlayController::shared(), &RecordingOverlayController::cancelled, this,
            &AudioManager::cancelRecording);
    // Typed commands aren't in `m_dictations`, so their end has to trigger the idle check
    // separately.
    connect(&TextInputController::shared(), &TextInputController::commandEnded, this, &AudioManager::reportIfIdle);
    connect(&PasteManager::shared(), &PasteManager::retryRequested, this, [this](Transcript transcript) {
        transcript.attention = {};
        start(dictate(transcript), "answering a dictation again");
    });
}

void AudioManager::trackKeys(HeldKeys keys, std::chrono::steady_clock::time_point moment)
{
    // This comes before the lock check, so a dictation also ends if the screen was locked while
    // the chord was held. It can be called repeatedly for one dictation: if the hold key goes up
    // before Shift, both changes arrive here without the hold key.
    if (!keys.hold && m_heldDictation)
        m_heldDictation->release(moment);
    const std::optional<KeyWatcher::Chord> gesture = m_gestures.update(keys);
    // If the screen is locked, somebody else may be holding the keys.
    if (!gesture || SessionLock::shared().isLocked())
        return;
    // Dictation is reported as soon as its chord is pressed, the other two only after all keys are
    // up.
    if (gesture == KeyWatcher::Chord::dictate)
        start(dictate(), "a dictation");
    else if (gesture == KeyWatcher::Chord::typeCommand)
        Q_EMIT commandWindowRequested();
    else if (Settings::shared().rewriteEnabled())
        Q_EMIT rewriteRequested();
}

Task<> AudioManager::dictate(std::optional<Transcript> earlier)
{
    Dictation dictation;
    m_dictations.append(&dictation);
    // Runs however the coroutine ends, so the list keeps no dangling pointer. The `Dictation` part
    // is already destroyed by then, so only its address may be used, and it must leave the list
    // before the two calls that look through it.
    connect(&dictation, &QObject::destroyed, this, [this, &dictation] {
        m_dictations.removeOne(&dictation);
        updateOverlay();
        reportIfIdle();
    });
    connect(&dictation, &Dictation::progressed, this, &AudioManager::updateOverlay);
    connect(&dictation, &Dictation::started, this, &AudioManager::recordingStarted);
    connect(&dictation, &Dictation::failed, this, &AudioManager::failed);
    // A repeated answer has no chord that could be released, so it must not take the place of the
    // dictation that is being held.
    if (!earlier)
        m_heldDictation = &dictation;
    co_await (earlier ? dictation.answer(*earlier) : dictation.listen());
}

bool AudioManager::isBusy() const
{
    return !m_dictations.isEmpty() || PasteManager::shared().isAnswering();
}

Dictation* AudioManager::shownDictation() const
{
    // With A being worked on and B being spoken, this finds B. Once B is only being worked on too,
    // it finds A, which began earlier.
    const auto spoken = std::ranges::find_if(m_dictations, &Dictation::isSpeaking);
    const auto shown =
        spoken != m_dictations.end() ? spoken : std::ranges::find_if(m_dictations, &Dictation::isWorking);
    return shown != m_dictations.end() ? *shown : nullptr;
}

void AudioManager::updateOverlay()
{
    const Dictation* const shown = shownDictation();
    if (shown && shown->isSpeaking())
        return;
    Q_EMIT recordingStopped();
    RecordingOverlayController::shared().showUnfinished(shown ? std::optional(shown->text()) : std::nullopt);
}

void AudioManager::cancelRecording()
{
    if (Dictation* const shown = shownDictation())
        shown->cancel();
}

void AudioManager::reportIfIdle()
{
    if (!isBusy())
        Q_EMIT becameIdle();
}

void AudioManager::saveWords()
{
    for (Dictation* const dictation : std::as_const(m_dictations))
        dictation->saveWords();
}
