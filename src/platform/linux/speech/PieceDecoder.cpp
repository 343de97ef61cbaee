#include "platform/linux/speech/PieceDecoder.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace {

QString joined(const QString& first, const QString& second)
{
    return (first + u' ' + second).trimmed();
}

} // namespace

PieceDecoder::PieceDecoder(IsVoice isVoice, Transcribe transcribe)
    : m_isVoice(std::move(isVoice)), m_transcribe(std::move(transcribe))
{
}

void PieceDecoder::feed(std::span<const qint16> samples)
{
    for (const qint16 sample : samples) {
        m_window.push_back(sample / 32768.f);
        if (m_window.size() < windowSize)
            continue;
        if (const auto piece = m_pieces.add(m_window, m_isVoice(m_window))) {
            decode(*piece);
            m_finishedText = joined(m_finishedText, std::exchange(m_currentText, {}));
            m_decodedSize = 0;
        }
        m_window.clear();
    }
}

bool PieceDecoder::hasPaused() const
{
    // The detector has already waited a quarter of a second, so that's a second and a half in total.
    return !m_finishedText.isEmpty() && m_pieces.silentSamples() >= SpeechPieces::samplesIn(1250ms);
}

QString PieceDecoder::textSoFar()
{
    // The whole piece is decoded each time, so do that less often if it's long.
    const std::span<const float> piece = m_pieces.currentPiece();
    const size_t step = std::max(SpeechPieces::samplesIn(400ms), piece.size() * 15 / 100);
    if (piece.size() >= m_decodedSize + step || m_pieces.isSettled())
        decode(piece);
    return joined(m_finishedText, m_currentText);
}

QString PieceDecoder::end()
{
    decode(m_pieces.currentPiece());
    return joined(m_finishedText, m_currentText);
}

void PieceDecoder::decode(std::span<const float> piece)
{
    if (std::exchange(m_decodedSize, piece.size()) != piece.size())
        m_currentText = withoutRepetitions(piece, 2);
}

/// If the start of the first word is missing, the model may take it for a number, as in a list: "1. Your name, please."
/// With a moment of silence before it, the model hears the right word. If somebody really said a number, it's still
/// there the second time, perhaps as a word.
QString PieceDecoder::withoutStrayNumber(std::span<const float> piece) const
{
    static const QRegularExpression number(uR"(^\d+\.\s)"_s);
    const QString text = m_transcribe(piece).trimmed();
    if (!text.contains(number))
        return text;
    SpeechPieces::Samples delayedPiece(SpeechPieces::samplesIn(100ms));
    delayedPiece.insert(delayedPiece.end(), piece.begin(), piece.end());
    const QString secondText = m_transcribe(delayedPiece).trimmed();
    return secondText.isEmpty() || secondText.contains(number) ? text : secondText;
}

/// The model can get stuck, and repeat a phrase instead of the words after it. Decoding smaller pieces prevents that.
QString PieceDecoder::withoutRepetitions(std::span<const float> piece, int splitsLeft) const
{
    static const QRegularExpression loop(uR"((?=(.{10,}?)\1\1)(.+?)\2{2,})"_s,
                                         QRegularExpression::CaseInsensitiveOption);
    QString text = withoutStrayNumber(piece);
    if (!text.contains(loop))
        return text;
    if (splitsLeft == 0 || piece.size() < SpeechPieces::samplesIn(1s))
        return text.replace(loop, uR"(\2)"_s);
    const size_t cut = SpeechPieces::quietestPoint(piece, piece.size() / 4, piece.size() * 3 / 4);
    const QString first = withoutRepetitions(piece.first(cut), splitsLeft - 1);
    return joined(first, withoutRepetitions(piece.subspan(cut), splitsLeft - 1));
}
