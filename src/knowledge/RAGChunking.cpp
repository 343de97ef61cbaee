#include "base/text/Text.h"
#include "knowledge/RAGFileProcessor.h"

namespace {

// All sizes are in characters.
constexpr qsizetype targetSize = 750;
constexpr qsizetype minSize = 200;
constexpr qsizetype maxSize = 1000; ///< text up to this size isn't split
constexpr qsizetype overlap = 150;
constexpr qsizetype lookAhead = 100;   ///< how far after the target size a break may be
constexpr qsizetype minRemainder = 50; ///< shorter text at the end is added to the chunk before it

struct Break
{
    QStringView pattern;
    bool isSentenceEnd = true; ///< the end of a sentence stays in its chunk, but a line break goes to the next one
};

/// Best breaks first.
constexpr Break breaks[] = {{u"\n\n", false}, {u". "}, {u".\n"}, {u"! "}, {u"!\n"}, {u"? "}, {u"?\n"}, {u"\n", false}};

QString normalized(QStringView text)
{
    QString result;
    result.reserve(text.size());
    QChar previous;
    for (const QChar original : text) {
        const QChar unit = original == u'\r' ? u'\n' : original;
        const bool isSurplus = (previous == u'\r' && original == u'\n') || (unit == u' ' && previous == u' ') ||
                               (unit == u'\n' && result.endsWith(u"\n\n"));
        if (!isSurplus)
            result += unit;
        previous = original;
    }
    return std::move(result).trimmed();
}

/// Returns the number of characters that the chunk at the beginning of the text should have.
qsizetype findBreakPoint(QStringView text, const QList<qsizetype>& boundaries)
{
    const QStringView area = text.first(boundaries.value(targetSize + lookAhead, text.size()));
    for (const auto& [pattern, isSentenceEnd] : breaks) {
        const qsizetype position = area.lastIndexOf(pattern);
        if (position < 0)
            continue;
        const qsizetype end = position + (isSentenceEnd ? pattern.size() : 0);
        const qsizetype size = std::ranges::lower_bound(boundaries, end) - boundaries.begin();
        if (size > minSize && (!isSentenceEnd || size <= targetSize + lookAhead / 2))
            return size;
    }
    return targetSize;
}

} // namespace

QList<RAGFileProcessor::TextChunk> RAGFileProcessor::chunkText(const QString& text)
{
    const QString whole = normalized(text);
    QList<TextChunk> chunks;
    QStringView rest = whole;
    for (qsizetype start = 0; !rest.isEmpty();) {
        // Only look as far as this chunk can reach: a table of all characters would be four times the size of the text.
        const QList<qsizetype> boundaries = characterBoundaries(rest, maxSize + 1);
        const qsizetype visibleSize = boundaries.size() - 1;
        const bool isCut = visibleSize > (start == 0 ? maxSize : targetSize);
        const qsizetype size = isCut ? findBreakPoint(rest, boundaries) : visibleSize;
        if (visibleSize - size < minRemainder) {
            chunks.append({rest.trimmed().toString(), start, start + visibleSize});
            break;
        }
        if (const QStringView piece = rest.first(boundaries[size]).trimmed(); characterCount(piece) >= minSize)
            chunks.append({piece.toString(), start, start + size});
        rest = rest.sliced(boundaries[size - overlap]);
        start += size - overlap;
    }
    return chunks;
}
