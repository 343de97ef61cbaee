#pragma once

#include "dictation/ChordGestures.h"
#include "dictation/Dictation.h"

#include <QPointer>

/// Listens while the user holds the chord for it, and hands on what they said.
class AudioManager : public QObject
{
    Q_OBJECT

public:
    AudioManager();

    /// Ends the dictation that is being spoken or answered.
    void cancelRecording();
    /// Whether the user is dictating, or waits for the answer to what they have said or typed.
    bool isBusy() const;

Q_SIGNALS:
    // As those of `Dictation`
    void recordingStarted();
    void recordingStopped();
    void failed(const QString& message, bool hasWords);

    /// A dictation or a typed command has been answered or cancelled.
    void requestEnded();

    void commandWindowRequested();
    void rewriteRequested();

private:
    void followKeys(HeldKeys keys);
    void follow(Gesture gesture);
    /// With a transcript, one that was answered already, but not as the user wants it.
    Task<> dictate(std::optional<Transcript> again = {});

    ChordGestures m_gestures;
    QPointer<Dictation> m_dictation; ///< the one that is being spoken or answered
    QTimer m_refused;                ///< runs while a chord that came during another request may still begin a shortcut
};
