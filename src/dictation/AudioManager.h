#pragma once

#include "base/Task.h"
#include "dictation/ChordGestures.h"

/// Listens while the user holds the chord for it, and hands on what they said.
class AudioManager : public QObject
{
    Q_OBJECT

public:
    AudioManager();

    /// Ends the dictation that is being spoken or answered; nothing of it is pasted.
    void cancelRecording();

Q_SIGNALS:
    void recordingStarted();
    void recordingStopped();
    /// The message is for the user.
    void failed(const QString& message);

    void commandWindowRequested();
    void rewriteRequested();

    /// The user has let go of the chord.
    void released();

private:
    void followKeys(HeldKeys keys);
    void startRecording();
    Task<> dictate(QString language, std::stop_source stop);
    Task<QString> record(QString language, std::stop_token stop);

    ChordGestures m_gestures;
    std::optional<std::stop_source> m_current; ///< of the dictation that is being spoken or answered
};
