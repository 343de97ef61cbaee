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
    m_refusalTimer.setSingleShot(true);
    m_refusalTimer.setInterval(Dictation::minHoldTime);
    connect(&m_refusalTimer, &QTimer::timeout, this, [this] {
        if (isBusy()) // the other request may have ended since the chord was pressed
            RecordingOverlayController::shared().showRefusal();
    });
    KeyWatcher& watcher = KeyWatcher::shared();
    const auto setHoldKey = [&watcher] {
        const QString key = Settings::shared().holdKey();
        if (!watcher.setHoldKey(key) && watcher.isAvailable())
            logLine(u"This keyboard doesn't have the key \"%1\", which starts a dictation"_s.arg(key));
    };
    setHoldKey();
    Settings::shared().holdKey.whenChanged(this, setHoldKey);
    connect(&watcher, &KeyWatcher::changed, this, &AudioManager::trackKeys);
    connect(&watcher, &KeyWatcher::otherPressed, this, [this] {
        m_refusalTimer.stop();
        m_gestures.interrupt();
        if (m_dictation && !m_dictation->noteOtherKey())
            cancelRecording();
    });
    connect(&RecordingOverlayController::shared(), &RecordingOverlayController::cancelled, this,
            &AudioManager::cancelRecording);
    connect(&TextInputController::shared(), &TextInputController::commandEnded, this, &AudioManager::requestEnded);
    const auto resume = [this] {
        if (isBusy())
            return;
        m_refusalTimer.stop();
        handleGesture(m_gestures.resume());
    };
    connect(this, &AudioManager::requestEnded, this, resume, Qt::QueuedConnection);
    connect(&PasteManager::shared(), &PasteManager::retryRequested, this,
            [this](const Transcript& transcript) { start(dictate(transcript), "answering a dictation again"); });
}

void AudioManager::trackKeys(HeldKeys keys, std::chrono::steady_clock::time_point moment)
{
    if (!keys.hold) {
        m_refusalTimer.stop();
        RecordingOverlayController::shared().endRefusal();
        // Ignore a press that's too short for a word: some users switch their keyboard layout with these keys.
        if (m_dictation && !m_dictation->release(moment))
            cancelRecording();
    }
    handleGesture(m_gestures.update(keys, isBusy()));
}

void AudioManager::handleGesture(Gesture gesture)
{
    // If the screen is locked, somebody else may be holding the keys.
    if (gesture != Gesture::none && SessionLock::shared().isLocked())
        return;
    switch (gesture) {
    case Gesture::none:
        break;
    case Gesture::dictate:
        start(dictate(), "a dictation");
        break;
    case Gesture::refuse:
        m_refusalTimer.start();
        break;
    case Gesture::typeCommand:
        Q_EMIT commandWindowRequested();
        break;
    case Gesture::rewrite:
        if (Settings::shared().rewriteEnabled())
            Q_EMIT rewriteRequested();
        break;
    }
}

Task<> AudioManager::dictate(std::optional<Transcript> earlier)
{
    // Wait, because these words must not interrupt a dictation that is being spoken or answered.
    while (earlier && isBusy()) {
        if (!co_await happened(this, &AudioManager::requestEnded, forever))
            co_return;
    }
    Dictation dictation;
    connect(&dictation, &QObject::destroyed, this, &AudioManager::requestEnded);
    connect(&dictation, &Dictation::started, this, &AudioManager::recordingStarted);
    connect(&dictation, &Dictation::stopped, this, &AudioManager::recordingStopped);
    connect(&dictation, &Dictation::failed, this, &AudioManager::failed);
    m_dictation = &dictation;
    co_await (earlier ? dictation.answerAgain(*earlier) : dictation.listen());
}

bool AudioManager::isBusy() const
{
    return (m_dictation && !m_dictation->isAnswering()) || PasteManager::shared().isAnswering();
}

void AudioManager::cancelRecording()
{
    if (const QPointer<Dictation> current = std::exchange(m_dictation, nullptr))
        current->cancel();
}

void AudioManager::saveWords()
{
    if (m_dictation)
        m_dictation->saveWords();
}
