#include "platform/linux/speech/SpeechPieces.h"

#include <algorithm>
#include <limits>
#include <numeric>

using namespace std::chrono_literals;

namespace {
/// What to keep before and after the speech in a piece. The detector notices late that somebody is speaking.
constexpr size_t leadingSilence = SpeechPieces::samplesIn(400ms);
constexpr size_t trailingSilence = SpeechPieces::samplesIn(100ms);

/// After a short piece, wait for more, because the model needs context. A long piece ends at the next breath, so that
/// there's little left to decode when the speaker stops.
constexpr size_t longPiece = SpeechPieces::samplesIn(4s);
constexpr size_t silenceAfterShortPiece = SpeechPieces::samplesIn(1s);
constexpr size_t silenceAfterLongPiece = SpeechPieces::samplesIn(350ms);

/// If there's no pause, the piece is cut, but early enough to leave more than a scrap for the next one.
constexpr size_t maxPieceSize = SpeechPieces::samplesIn(15s);
constexpr size_t earliestCut = SpeechPieces::samplesIn(10s);
constexpr size_t latestCut = SpeechPieces::samplesIn(14500ms);
} // namespace

std::optional<SpeechPieces::Samples> SpeechPieces::add(std::span<const float> window, bool isVoice)
{
    if (!m_isInPiece && m_samples.size() > leadingSilence)
        m_samples.erase(m_samples.begin(), m_samples.end() - leadingSilence);
    m_samples.insert(m_samples.end(), window.begin(), window.end());
    m_silentSamples = isVoice ? 0 : m_silentSamples + window.size();
    m_isInPiece = m_isInPiece || isVoice;

    const std::span<const float> piece = currentPiece();
    if (m_isInPiece && m_silentSamples >= (piece.size() > longPiece ? silenceAfterLongPiece : silenceAfterShortPiece)) {
        m_isInPiece = false;
        return Samples(piece.begin(), piece.end());
    }
    if (piece.size() < maxPieceSize)
        return std::nullopt;
    const auto cut = m_samples.begin() + quietestPoint(piece, earliestCut, latestCut);
    Samples closed(m_samples.begin(), cut);
    m_samples.erase(m_samples.begin(), cut);
    return closed;
}

std::span<const float> SpeechPieces::currentPiece() const
{
    return std::span(m_samples).first(
        m_isInPiece ? m_samples.size() - m_silentSamples + std::min(m_silentSamples, trailingSilence) : 0);
}

bool SpeechPieces::isSettled() const
{
    return m_isInPiece && m_silentSamples >= trailingSilence;
}

size_t SpeechPieces::quietestPoint(std::span<const float> samples, size_t from, size_t to)
{
    constexpr size_t width = samplesIn(150ms);
    size_t quietest = (from + to) / 2;
    float minEnergy = std::numeric_limits<float>::max();
    for (size_t first = from; first + width <= to; first += samplesIn(25ms)) {
        const float* const stretch = &samples[first];
        if (const float energy = std::inner_product(stretch, stretch + width, stretch, 0.f); energy < minEnergy) {
            minEnergy = energy;
            quietest = first + width / 2;
        }
    }
    return quietest;
}
