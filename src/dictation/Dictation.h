#pragma once

#include "dictation/PasteManager.h"
#include "platform/VoiceRecording.h"

/// One dictation, from the chord that starts the microphone until the words are answered. It must exist until `listen`
/// or `answer` has ended.
class Dictation : public QObject
{
    Q_OBJECT

public:
    /// If a chord is held for a shorter time, it may be the beginning of a shortcut.
    static constexpr std::chrono::milliseconds minHoldTime = 300ms;
    /// Nobody holds modifiers for longer than this before they press the key of a shortcut.
    static constexpr std::chrono::milliseconds maxShortcutTime = 4s;

    /// The user's language, such as `en-US`.
    static QString spokenLanguage();

    /// Transcribes what the user says until `release`, and passes it on to be answered.
    Task<> listen();
    /// Passes on a transcript that already exists.
    Task<> answer(Transcript transcript, Task<OneAtATime::Turn> place = PasteManager::shared().takePlace());
    /// The user released the chord at this moment. Cancels the dictation if that was too early for a word.
    void release(std::chrono::steady_clock::time_point moment);
    /// Another key or a mouse button was pressed, or the wheel was turned. A click before the first word chooses where
    /// the text goes. With a key, the chord is a shortcut, which ends the dictation, and the words are only offered.
    /// After `maxShortcutTime`, though, the user's finger has slipped.
    void noteOtherKey();
    /// Whether the user is holding the chord long enough to be speaking.
    bool isSpeaking() const { return m_state == State::speaking; }
    /// Whether the user is waiting for what becomes of their words.
    bool isWorking() const;
    /// Everything that has been heard so far.
    const QString& text() const { return m_text; }
    /// After this, nothing is pasted or shown. If the user has already released the chord, their words are in the
    /// clipboard history.
    void cancel();
    /// Puts what the user has said so far into the clipboard history, because Quorin may be about to quit.
    void saveWords();

Q_SIGNALS:
    /// The chord has been held long enough to start a dictation.
    void started();
    /// The chord was released, or there's news since then.
    void progressed();
    /// Emitted after the chord was released. The message is for the user. `hasWords` means that some words were heard
    /// before the failure.
    void failed(const QString& message, bool hasWords);

private:
    enum class State {
        undecided, ///< the microphone is on, but the chord may still become a shortcut
        speaking,
        released, ///< the speech recognizer is still working on the last words
        answering,
        canceled,
    };

    void startRecording();
    void noteText(const QString& text);
    /// The chord was held long enough, so the user is speaking.
    void beginSpeaking();
    /// Called at the first word, or at the end of the dictation. After that, a click no longer changes the target.
    void lockTarget();
    void finish();
    /// Call this when the recognizer has finished. Until then, nobody knows whether there are words.
    void reportFailure();

    const std::chrono::steady_clock::time_point m_startTime = std::chrono::steady_clock::now();
    std::chrono::steady_clock::time_point m_releaseTime;
    State m_state = State::undecided;
    bool m_mayBeShortcut = false;
    bool m_isClicked = false;                           ///< while the user was holding the chord
    bool m_isChoosing = false;                          ///< a key or a button was pressed before the first word
    std::optional<Application> m_target;                ///< the application that the user was in when they began
    std::optional<Application> m_chosenTarget;          ///< the application that the user was in at the first word
    std::chrono::steady_clock::time_point m_choiceTime; ///< when that was
    std::stop_source m_stop;
    std::unique_ptr<VoiceRecording> m_recording; ///< null after the recording has ended
    /// True when the recording has ended and the chord was released, false if the dictation was canceled.
    FirstEvent m_ended;
    QString m_text;
    QString m_recordingProblem; ///< why nothing is being recorded
};
