#pragma once

#include "platform/Microphone.h"

#include <chrono>
#include <optional>
#include <span>
#include <vector>

/// Decides where a piece of speech begins and ends. A model that decodes whole pieces finds no words in one that is
/// mostly silence, and makes nonsense of one that is long.
class SpeechPieces
{
public:
    using Samples = std::vector<float>;

    static constexpr size_t samplesIn(std::chrono::milliseconds time)
    {
        return time.count() * Microphone::sampleRate / 1000;
    }

    /// Takes the next samples with the voice detector's verdict on them. Returns the piece that they close.
    std::optional<Samples> add(std::span<const float> window, bool isVoice);

    /// The piece that isn't closed yet, until the next `add`; empty while nobody speaks.
    std::span<const float> open() const;
    /// Whether the open piece stays as it is, unless the voice comes back.
    bool isSettled() const;
    /// Samples since the last voice.
    size_t silence() const { return m_silence; }

    /// The middle of the quietest 150 ms between two positions: where a cut most likely hits no word.
    static size_t quietestPoint(std::span<const float> samples, size_t from, size_t to);

private:
    /// From the beginning of the open piece, or what would lead into the next one.
    Samples m_samples;
    bool m_isOpen = false;
    size_t m_silence = 0;
};
