#pragma once

#include "platform/Microphone.h"

#include <chrono>
#include <optional>
#include <span>
#include <vector>

/// Decides where a piece of speech starts and ends. A model that decodes whole pieces doesn't find any words if a piece
/// is mostly silence, and produces nonsense if it's too long.
class SpeechPieces
{
public:
    using Samples = std::vector<float>;

    static constexpr size_t samplesIn(std::chrono::milliseconds time)
    {
        return time.count() * Microphone::sampleRate / 1000;
    }

    /// Adds the next samples, with the voice detector's verdict on them. If they complete a piece, returns it.
    std::optional<Samples> add(std::span<const float> window, bool isVoice);

    /// The current piece, which isn't complete yet. Valid until the next `add`, and empty while nobody is speaking.
    std::span<const float> currentPiece() const;
    /// Whether the current piece is final unless the speaker continues.
    bool isSettled() const;
    /// The size of the current piece without the silence after the last word.
    size_t spokenSize() const { return m_isInPiece ? m_samples.size() - m_silentSamples : 0; }
    /// The number of samples since the last voice.
    size_t silentSamples() const { return m_silentSamples; }

    /// The middle of the quietest 150 ms between two positions, where a cut is least likely to hit a word.
    static size_t quietestPoint(std::span<const float> samples, size_t from, size_t to);

private:
    /// The samples of the current piece, or those that would come before the next one.
    Samples m_samples;
    bool m_isInPiece = false;
    size_t m_silentSamples = 0;
};
