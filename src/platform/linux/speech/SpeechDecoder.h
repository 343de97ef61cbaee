#pragma once

#include <QString>
#include <span>

/// Turns one recording into text. Every call may take long: `DecodingSession` makes them on a worker.
class SpeechDecoder
{
public:
    virtual ~SpeechDecoder() = default;

    virtual void hear(std::span<const qint16> samples) = 0;
    /// Whether words were spoken, and then nothing for a second and a half.
    virtual bool hasPaused() const = 0;
    /// For showing: it may lag, and its last words can still change.
    virtual QString textSoFar() = 0;
    /// The whole text.
    virtual QString end() = 0;
};
