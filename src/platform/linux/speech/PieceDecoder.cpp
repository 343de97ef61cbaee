#include "platform/linux/speech/PieceDecoder.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace {
QString joined(const QString& first, const QString& second)
{
    return (first + u' ' + second).trimmed();
}

/// The model has learned to spell from old books: "to-day", "any one", "good-bye". Removes what separates the parts.
QString withTodaysSpelling(QString text)
{
    static const QRegularExpression gap(
        uR"((?<![-\w])(?:to\K-(?=(?:day|night)\b)|to\K[- ](?=morrow\b)|good\K-(?=bye\b)|per\K (?=cent\b)|)"
        uR"((?:any|every)\K (?=one\b(?! (?:of|time)\b))))"_s,
        QRegularExpression::CaseInsensitiveOption);
    return text.remove(gap);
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
    return !m_finishedText.isEmpty() && m_pieces.silentSamples() >= SpeechPieces::samplesIn(1500ms);
}

QString PieceDecoder::textSoFar()
{
    // The whole piece is decoded each time, so do that less often if it's long.
    const std::span<const float> piece = m_pieces.currentPiece();
    const size_t step = std::max(SpeechPieces::samplesIn(400ms), piece.size() * 15 / 100);
    const bool isDue = piece.size() >= m_decodedSize + step || m_pieces.isSettled();
    return isDue ? end() : joined(m_finishedText, m_currentText);
}

QString PieceDecoder::end()
{
    if (!isPreviewFinal())
        decode(m_pieces.currentPiece());
    return joined(m_finishedText, m_currentText);
}

void PieceDecoder::decode(std::span<const float> piece)
{
    if (std::exchange(m_decodedSize, piece.size()) == piece.size())
        return;
    const QString text = withTodaysSpelling(withoutRepetitions(piece, 2));
    if (!text.isEmpty()) // otherwise, keep the words that the user has already seen
        m_currentText = text;
}

/// Silence helps the model with the last word, but sometimes, it then ends before the first one. Without that silence,
/// and a fifth faster, it usually finds the words.
QString PieceDecoder::wordsIn(std::span<const float> piece) const
{
    SpeechPieces::Samples withSilence(piece.begin(), piece.end());
    withSilence.resize(piece.size() + SpeechPieces::samplesIn(250ms));
    const QString text = m_transcribe(withSilence).trimmed();
    if (!text.isEmpty())
        return text;
    SpeechPieces::Samples faster;
    for (size_t i = 0; i < piece.size(); ++i) {
        if (i % 6 != 0)
            faster.push_back(piece[i]);
    }
    return m_transcribe(faster).trimmed();
}

/// The model can get stuck, and repeat a phrase instead of the words after it. Decoding smaller pieces prevents that.
QString PieceDecoder::withoutRepetitions(std::span<const float> piece, int splitsLeft) const
{
    static const QRegularExpression loop(uR"((?=(.{10,}?)\1\1)(.+?)\2{2,})"_s,
                                         QRegularExpression::CaseInsensitiveOption);
    QString text = wordsIn(piece);
    if (!text.contains(loop))
        return text;
    if (splitsLeft == 0 || piece.size() < SpeechPieces::samplesIn(1s))
        return text.replace(loop, uR"(\2)"_s);
    const size_t cut = SpeechPieces::quietestPoint(piece, piece.size() / 4, piece.size() * 3 / 4);
    const QString first = withoutRepetitions(piece.first(cut), splitsLeft - 1);
    return joined(first, withoutRepetitions(piece.subspan(cut), splitsLeft - 1));
}
