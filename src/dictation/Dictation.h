#pragma once

#include "base/Task.h"
#include "dictation/Transcript.h"
#include "platform/VoiceRecording.h"

/// One dictation, from the chord that starts the microphone to the answered words. It must live until `listen` or
/// `answerAgain` has ended.
class Dictation : public QObject
{
    Q_OBJECT

public:
    /// A chord that is held for less may begin a shortcut.
    static constexpr std::chrono::milliseconds shortest = 300ms;
    /// Nobody holds it for longer to click or to draw over something.
    static constexpr std::chrono::milliseconds longestShortcut = 4s;

    /// The user's, such as "en-US".
    static QString spokenLanguage();

    /// Writes down what the user says until `release`, and has it answered.
    Task<> listen();
    /// Has words answered once more, or as what they were not taken for.
    Task<> answerAgain(Transcript transcript);
    /// The user has let go of the chord. False when that was too soon for a word.
    bool release();
    /// Another key or a button was pressed, or the wheel turned. The chord may then belong to a shortcut, so what was
    /// said is only offered: a text nearby must not replace what a click has selected. But whoever goes on speaking has
    /// touched the touchpad with a palm, unless it was a key that writes. False when nothing can have been said yet.
    bool noteOtherKey();
    /// Nothing of it is pasted or shown. Once the user has let go of the chord, their words go to the clipboard.
    void cancel();

Q_SIGNALS:
    /// The chord has been held for long enough.
    void started();
    void stopped();
    /// Comes when the chord has been let go. The message is for the user. Some words may have been heard before.
    void failed(const QString& message, bool hasWords);

private:
    enum class State {
        undecided, ///< the microphone is on, but the chord may yet begin a shortcut
        speaking,
        released, ///< the recogniser still works on the last words
        answering,
    };

    void startRecording();
    /// The first word, or the end, has come: from now on another click no longer chooses the target.
    void settleTarget();
    void finish();
    Task<> answer(Transcript transcript);

    const std::chrono::steady_clock::time_point m_since = std::chrono::steady_clock::now();
    std::chrono::steady_clock::time_point m_released;
    State m_state = State::undecided;
    bool m_mayBeShortcut = false;
    bool m_isChoosing = false;           ///< something was pressed before the first word
    std::optional<Application> m_chosen; ///< the application in front then
    std::stop_source m_stop;
    std::unique_ptr<VoiceRecording> m_recording; ///< until it has ended
    FirstEvent m_end;                            ///< it has, and the chord was let go; or a cancel
    QString m_text;                              ///< all that was heard so far
    QString m_problem;                           ///< why nothing is recorded
};
