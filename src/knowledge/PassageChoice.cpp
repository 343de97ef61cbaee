#include "knowledge/PassageChoice.h"

#include <algorithm>
#include <QRegularExpression>
#include <QSet>

using namespace Qt::StringLiterals;

namespace {
/// Shorter ones are in any text.
QSet<QString> longWords(const QString& text)
{
    static const QRegularExpression word(uR"(\w{4,})"_s, QRegularExpression::UseUnicodePropertiesOption);
    QSet<QString> words;
    for (const QRegularExpressionMatch& match : word.globalMatch(text.toLower()))
        words.insert(match.captured());
    return words;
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
    found.removeIf([&](const ScoredChunk& passage) {
        return named.contains(passage.chunk.get())
                   ? passage.score <= choice.leastGain
                   : passage.score <= std::max(choice.leastGain, choice.leastUnnamedGain) || passage.score < best / 2;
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
