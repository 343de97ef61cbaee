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

    /// Cancels the dictation that the overlay shows.
    void cancelRecording();
    /// See `Dictation::saveWords`.
    void saveWords();
    /// Whether the user is dictating, or waiting for the answer to what they said or typed.
    bool isBusy() const;

Q_SIGNALS:
    /// The user has begun to speak.
    void recordingStarted();
    /// Nobody is speaking. May be repeated.
    void recordingStopped();
    void failed(const QString& message, bool hasWords); ///< see `Dictation`

    /// Everything that was dictated or typed has been answered or canceled.
    void becameIdle();

    void commandWindowRequested();
    void rewriteRequested();

private:
    void trackKeys(HeldKeys keys, std::chrono::steady_clock::time_point moment);
    /// Starts a dictation, or answers an `earlier` transcript again, because the user wanted something else.
    Task<> dictate(std::optional<Transcript> earlier = {});
    /// What the user is saying now or, otherwise, the oldest words that aren't finished. Null if there are none.
    Dictation* shownDictation() const;
    void updateOverlay();
    void reportIfIdle();

    ChordGestures m_gestures;
    QList<Dictation*> m_dictations;      ///< in the order in which they began, until they've ended
    QPointer<Dictation> m_heldDictation; ///< the one whose chord was pressed last
};
