#pragma once

#include "platform/linux/speech/SpeechDecoder.h"
#include "platform/linux/speech/SpeechPieces.h"

#include <functional>

/// Follows a recording with a model that decodes only whole pieces. The model gets nothing but speech: of noise it
/// would make words.
class PieceDecoder : public SpeechDecoder
{
public:
    /// The samples that the voice detector judges at a time.
    static constexpr size_t windowSize = 512;

    using IsVoice = std::function<bool(std::span<const float> window)>;
    using Transcribe = std::function<QString(std::span<const float> piece)>;

    PieceDecoder(IsVoice isVoice, Transcribe transcribe);

    void hear(std::span<const qint16> samples) override;
    bool hasPaused() const override;
    QString textSoFar() override;
    QString end() override;

private:
    void decode(std::span<const float> piece);
    QString withoutStrayNumber(std::span<const float> piece) const;
    QString withoutLoops(std::span<const float> piece, int splitsLeft) const;

    const IsVoice m_isVoice;
    const Transcribe m_transcribe;
    SpeechPieces::Samples m_window;
    SpeechPieces m_pieces;
    QString m_closedText;
    /// Of the open piece, when it had so many samples.
    QString m_openText;
    size_t m_openSize = 0;
};
