#include "knowledge/PassageChoice.h"

#include "base/text/LetterWithoutSpaces.h"

#include <algorithm>
#include <numeric>
#include <QRegularExpression>
#include <QSet>

using namespace Qt::StringLiterals;

namespace {
/// Returns the words of at least four letters, because any text has shorter ones. If a language doesn't put spaces
/// between words, each pair of neighboring characters counts as a word.
QSet<QString> longWords(const QString& text)
{
    static const QRegularExpression word(uR"((?=(%1{2}))%1|((?:(?!%1)\w){4,}))"_s.arg(letterWithoutSpaces),
                                         QRegularExpression::UseUnicodePropertiesOption);
    QSet<QString> words;
    for (const QRegularExpressionMatch& match : word.globalMatch(text.toLower()))
        words.insert(match.captured(1) + match.captured(2));
    return words;
}

double letterCount(const QSet<QString>& words)
{
    return std::accumulate(words.begin(), words.end(), 0.0,
                           [](double sum, const QString& word) { return sum + double(word.size()); });
}

/// How many of the shorter text's words are also in the other text, as a proportion of their letters.
double sharedProportion(const QSet<QString>& some, const QSet<QString>& others)
{
    return letterCount(some & others) / std::max(1.0, std::min(letterCount(some), letterCount(others)));
}

/// The words that hardly any other passage contains, such as names. Vectors don't capture them well.
QSet<QString> rareWords(const QList<ScoredChunk>& passages, const QSet<QString>& wanted)
{
    QHash<QString, int> passageCounts;
    for (const ScoredChunk& passage : passages) {
        for (const QString& word : longWords(passage.chunk->content) & wanted)
            ++passageCounts[word];
    }
    QSet<QString> rare;
    for (const auto& [word, count] : passageCounts.asKeyValueRange()) {
        if (count <= 2)
            rare.insert(word);
    }
    return rare;
}

/// Whether a passage has at least 40 percent of the rare words. If so, its vector doesn't have to be as close.
bool isRelevant(const ScoredChunk& passage, const QSet<QString>& shared, const QSet<QString>& rare)
{
    return passage.score > (shared.size() > 1 ? 0.2 : 0.3) && letterCount(shared) >= 0.4 * letterCount(rare);
}

/// Some models find any two texts fairly similar. So a passage must be clearly more similar to the query than to
/// meaningless words, and no other passage may be far more similar.
QList<ScoredChunk> similarPassages(const Embedding& query, const QString& text, const Embedding& idle,
                                   const RAGIndex& index, const PassageChoice& choice)
{
    // It takes many passages to see which words are rare.
    constexpr int minResults = 15;
    QList<ScoredChunk> found = index.search(query, std::max(choice.maxCount, minResults));
    double best = 0;
    for (auto& [chunk, score] : found) {
        const double idleScore = chunk->embedding.cosineSimilarity(idle);
        // If a passage consists only of meaningless words, rounding puts its score slightly above or below 1.
        score = (score - idleScore) / std::max(1 - idleScore, 1e-6);
        best = std::max(best, score);
    }
    const QSet<QString> words = longWords(text);
    const QSet<QString> rare = rareWords(found, words);
    found.removeIf([&](const ScoredChunk& passage) {
        const QSet<QString> own = longWords(passage.chunk->content);
        const QSet<QString> named = own & rare;
        if (choice.isForNewText && !named.isEmpty() && isRelevant(passage, named, rare))
            return false;
        return passage.score <= choice.minGain || (passage.score < best / 2 && named.isEmpty()) ||
               sharedProportion(words, own) < choice.minShared;
    });
    return found;
}

bool hasPassage(const QList<ScoredChunk>& passages, const ScoredChunk& wanted)
{
    return std::ranges::any_of(
        passages, [&](const ScoredChunk& passage) { return passage.chunk->content == wanted.chunk->content; });
}
} // namespace

QList<ScoredChunk> matchingPassages(const RAGIndex& index, const QString& text, const EmbeddedQuery& query,
                                    const PassageChoice& choice)
{
    QList<ScoredChunk> fitting = similarPassages(query.text, text, query.baseline, index, choice);
    if (query.manner && query.note) {
        // Measured with two models: rules for emails and code score up to 0.23, diaries and lists up to 0.15.
        const PassageChoice rules{.minGain = 0.2, .maxCount = choice.maxCount};
        for (const ScoredChunk& passage : similarPassages(*query.manner, choice.manner, *query.note, index, rules)) {
            if (!hasPassage(fitting, passage))
                fitting.append(passage);
        }
    }
    std::ranges::sort(fitting, std::greater(), &ScoredChunk::score);
    return fitting.first(std::min<qsizetype>(choice.maxCount, fitting.size()));
}

QList<ScoredChunk> interleaved(const QList<QList<ScoredChunk>>& lists, int maxCount)
{
    qsizetype longest = 0;
    for (const QList<ScoredChunk>& list : lists)
        longest = std::max(longest, list.size());
    const qsizetype count = std::min<qsizetype>(maxCount, std::max(longest, lists.size()));
    QList<ScoredChunk> taken;
    for (qsizetype place = 0; place < longest; ++place) {
        for (const QList<ScoredChunk>& list : lists) {
            if (place < list.size() && taken.size() < count && !hasPassage(taken, list[place]))
                taken.append(list[place]);
        }
    }
    return taken;
}
