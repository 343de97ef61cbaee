#pragma once

#include "base/Task.h"
#include "dictation/ChordGestures.h"
#include "dictation/Transcript.h"

/// Listens while the user holds the chord for it, and hands on what they said.
class AudioManager : public QObject
{
    Q_OBJECT

public:
    AudioManager();

    /// Ends the dictation that is being spoken or answered; nothing of it is pasted or shown. Once the user has let go
    /// of the chord, their words go to the clipboard.
    void cancelRecording();

Q_SIGNALS:
    /// The chord has been held longer than a shortcut takes. The microphone has been running since it went down.
    void recordingStarted();
    void recordingStopped();
    /// Comes when the chord has been let go. The message is for the user.
    void failed(const QString& message);

    void commandWindowRequested();
    void rewriteRequested();

    /// The user has let go of the chord.
    void released();

private:
    void followKeys(HeldKeys keys);
    void follow(Gesture gesture);
    void startRecording();
    Task<> dictate(QString language, std::stop_source stop);
    /// A transcript that was answered already, but not as the user wants it.
    Task<> answerAgain(Transcript transcript, std::stop_source stop);
    void end(const std::stop_source& dictation);
    /// A transcript with its target and selection, and no text yet.
    Task<Transcript> originOnceDecided(std::stop_token stop);
    Task<QString> record(QString language, std::stop_token stop);

    ChordGestures m_gestures;
    std::optional<std::stop_source> m_current; ///< of the dictation that is being spoken or answered
    QTimer m_undecided; ///< runs while the chord is too young to be told from the start of a shortcut
    QTimer m_refused;   ///< runs while a chord that came during another request may still begin a shortcut
    /// Why nothing is recorded. An alert takes the keyboard, so it waits until no shortcut can follow.
    QString m_problem;
};
