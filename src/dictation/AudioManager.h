#pragma once

#include "dictation/ChordGestures.h"
#include "dictation/Dictation.h"

#include <QPointer>

/// Listens while the user holds the chord for dictation, and passes on what they said.
class AudioManager : public QObject
{
    Q_OBJECT

public:
    AudioManager();

    /// Ends the current dictation, whether the user is still speaking or it's being answered.
    void cancelRecording();
    /// See `Dictation::saveWords`.
    void saveWords();
    /// Whether the user is dictating, or waiting for the answer to what they said or typed. An open question doesn't
    /// count, because they may want to do something else first.
    bool isBusy() const;

Q_SIGNALS:
    // These mean the same as in `Dictation`.
    void recordingStarted();
    void recordingStopped();
    void failed(const QString& message, bool hasWords);

    /// A dictation or a typed command was answered or canceled.
    void requestEnded();

    void commandWindowRequested();
    void rewriteRequested();

private:
    void trackKeys(HeldKeys keys, std::chrono::steady_clock::time_point moment);
    void handleGesture(Gesture gesture);
    /// Starts a dictation, or answers an `earlier` transcript again, because the user wanted something else.
    Task<> dictate(std::optional<Transcript> earlier = {});

    ChordGestures m_gestures;
    QPointer<Dictation> m_dictation; ///< the latest one, whether it's being spoken or answered
    /// Runs while a chord that was pressed during another request may still become a shortcut.
    QTimer m_refusalTimer;
};
