#pragma once

#include <QString>
#include <span>

/// Turns a recording into text. All calls may take long, so `DecodingSession` makes them on a worker thread.
class SpeechDecoder
{
public:
    virtual ~SpeechDecoder() = default;

    virtual void feed(std::span<const qint16> samples) = 0;
    /// Whether there were words, followed by silence for a second and a half.
    virtual bool hasPaused() const = 0;
    /// The text for display. It may be incomplete, and its last words may still change.
    virtual QString textSoFar() = 0;
    /// The final text.
    virtual QString end() = 0;
};
