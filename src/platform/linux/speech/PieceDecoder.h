#pragma once

#include "platform/linux/speech/SpeechDecoder.h"
#include "platform/linux/speech/SpeechPieces.h"

#include <functional>

/// Transcribes a recording with a model that only decodes whole pieces. The model gets only speech, because it would
/// turn noise into words.
class PieceDecoder : public SpeechDecoder
{
public:
    /// The number of samples that the voice detector checks at a time.
    static constexpr size_t windowSize = 512;

    using IsVoice = std::function<bool(std::span<const float> window)>;
    using Transcribe = std::function<QString(std::span<const float> piece)>;

    PieceDecoder(IsVoice isVoice, Transcribe transcribe);

    void feed(std::span<const qint16> samples) override;
    bool hasPaused() const override;
    QString textSoFar() override;
    QString end() override;

private:
    /// Whether the last preview is final, because it has words, and nobody has spoken since.
    bool isPreviewFinal() const { return !m_currentText.isEmpty() && m_pieces.spokenSize() <= m_decodedSize; }
    void decode(std::span<const float> piece);
    QString wordsIn(std::span<const float> piece) const;
    QString withoutRepetitions(std::span<const float> piece, int splitsLeft) const;

    const IsVoice m_isVoice;
    const Transcribe m_transcribe;
    SpeechPieces::Samples m_window;
    SpeechPieces m_pieces;
    QString m_finishedText;
    /// The text of the current piece when it had `m_decodedSize` samples.
    QString m_currentText;
    size_t m_decodedSize = 0;
};
