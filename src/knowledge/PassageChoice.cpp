#include "knowledge/PassageChoice.h"

#include "base/text/LetterWithoutBlanks.h"

#include <algorithm>
#include <numeric>
#include <QRegularExpression>
#include <QSet>

using namespace Qt::StringLiterals;

namespace {
/// Shorter ones are in any text. Where no blanks part them, each two letters side by side stand for one.
QSet<QString> longWords(const QString& text)
{
    static const QRegularExpression word(uR"((?=(%1{2}))%1|((?:(?!%1)\w){4,}))"_s.arg(letterWithoutBlanks),
                                         QRegularExpression::UseUnicodePropertiesOption);
    QSet<QString> words;
    for (const QRegularExpressionMatch& match : word.globalMatch(text.toLower()))
        words.insert(match.captured(1) + match.captured(2));
    return words;
}

/// How many of the shorter text's words are in both, by their letters.
double sharedPart(const QSet<QString>& some, const QSet<QString>& others)
{
    const auto letters = [](const QSet<QString>& words) {
        return std::accumulate(words.begin(), words.end(), 0.0,
                               [](double sum, const QString& word) { return sum + double(word.size()); });
    };
    return letters(some & others) / std::max(1.0, std::min(letters(some), letters(others)));
}

/// Vectors know little of names: these passages share a word with the text that hardly another of them has.
QSet<const RAGChunk*> namedIn(const QString& text, const QList<ScoredChunk>& passages)
{
    QHash<QString, QList<const RAGChunk*>> holders;
    const QSet<QString> wanted = longWords(text);
    for (const ScoredChunk& passage : passages) {
        for (const QString& word : longWords(passage.chunk->content) & wanted)
            holders[word].append(passage.chunk.get());
    }
    QSet<const RAGChunk*> named;
    for (const QList<const RAGChunk*>& few : std::as_const(holders)) {
        if (few.size() <= 2)
            named.unite(QSet(few.begin(), few.end()));
    }
    return named;
}

/// With some models any two texts are half alike. What counts is how much more a passage is like the query than like
/// words that say nothing, and that no other is much more so.
QList<ScoredChunk> passagesLike(const Embedding& query, const QString& text, const Embedding& idle,
                                const RAGIndex& index, const PassageChoice& choice)
{
    // Which words are rare shows only among many passages.
    constexpr int fewest = 15;
    QList<ScoredChunk> found = index.search(query, std::max(choice.most, fewest));
    double best = 0;
    for (auto& [chunk, score] : found) {
        const double idleScore = chunk->embedding.cosineSimilarity(idle);
        // Rounding puts a passage that is nothing but such a word a little off the 1, on either side.
        score = (score - idleScore) / std::max(1 - idleScore, 1e-6);
        best = std::max(best, score);
    }
    const QSet<const RAGChunk*> named = namedIn(text, found);
    const QSet<QString> words = longWords(text);
    found.removeIf([&](const ScoredChunk& passage) {
        return passage.score <= choice.leastGain ||
               (passage.score < best / 2 && !named.contains(passage.chunk.get())) ||
               sharedPart(words, longWords(passage.chunk->content)) < choice.leastShared;
    });
    return found;
}
} // namespace

QList<ScoredChunk> fittingPassages(const RAGIndex& index, const QString& text, const EmbeddedQuery& query,
                                   const PassageChoice& choice)
{
    QList<ScoredChunk> fitting = passagesLike(query.words, text, query.idle, index, choice);
    if (query.manner) {
        const PassageChoice rules{.leastGain = 0.25, .most = choice.most};
        for (const ScoredChunk& passage : passagesLike(*query.manner, choice.manner, query.idle, index, rules)) {
            const auto isSame = [&](const ScoredChunk& other) {
                return other.chunk->content == passage.chunk->content;
            };
            if (std::ranges::none_of(fitting, isSame))
                fitting.append(passage);
        }
    }
    std::ranges::sort(fitting, std::greater(), &ScoredChunk::score);
    return fitting.first(std::min<qsizetype>(choice.most, fitting.size()));
}
