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

double lettersIn(const QSet<QString>& words)
{
    return std::accumulate(words.begin(), words.end(), 0.0,
                           [](double sum, const QString& word) { return sum + double(word.size()); });
}

/// How many of the shorter text's words are in both, by their letters.
double sharedPart(const QSet<QString>& some, const QSet<QString>& others)
{
    return lettersIn(some & others) / std::max(1.0, std::min(lettersIn(some), lettersIn(others)));
}

/// Those that hardly another of the passages has, such as names. Vectors know little of them.
QSet<QString> rareAmong(const QList<ScoredChunk>& passages, const QSet<QString>& wanted)
{
    QHash<QString, int> holders;
    for (const ScoredChunk& passage : passages) {
        for (const QString& word : longWords(passage.chunk->content) & wanted)
            ++holders[word];
    }
    QSet<QString> rare;
    for (const auto& [word, count] : holders.asKeyValueRange()) {
        if (count <= 2)
            rare.insert(word);
    }
    return rare;
}

/// Whether it has two fifths of the words that few passages have. Then its vector may be further away.
bool isMeant(const ScoredChunk& passage, const QSet<QString>& shared, const QSet<QString>& rare)
{
    return passage.score > (shared.size() > 1 ? 0.2 : 0.3) && lettersIn(shared) >= 0.4 * lettersIn(rare);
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
    const QSet<QString> words = longWords(text);
    const QSet<QString> rare = rareAmong(found, words);
    found.removeIf([&](const ScoredChunk& passage) {
        const QSet<QString> own = longWords(passage.chunk->content);
        const QSet<QString> named = own & rare;
        if (choice.isOrdered && !named.isEmpty() && isMeant(passage, named, rare))
            return false;
        return passage.score <= choice.leastGain || (passage.score < best / 2 && named.isEmpty()) ||
               sharedPart(words, own) < choice.leastShared;
    });
    return found;
}

bool hasPassage(const QList<ScoredChunk>& passages, const ScoredChunk& wanted)
{
    return std::ranges::any_of(
        passages, [&](const ScoredChunk& passage) { return passage.chunk->content == wanted.chunk->content; });
}
} // namespace

QList<ScoredChunk> fittingPassages(const RAGIndex& index, const QString& text, const EmbeddedQuery& query,
                                   const PassageChoice& choice)
{
    QList<ScoredChunk> fitting = passagesLike(query.words, text, query.idle, index, choice);
    if (query.manner && query.note) {
        // Measured with two models: rules for mails and code reach 0.23, diaries and lists 0.15.
        const PassageChoice rules{.leastGain = 0.2, .most = choice.most};
        for (const ScoredChunk& passage : passagesLike(*query.manner, choice.manner, *query.note, index, rules)) {
            if (!hasPassage(fitting, passage))
                fitting.append(passage);
        }
    }
    std::ranges::sort(fitting, std::greater(), &ScoredChunk::score);
    return fitting.first(std::min<qsizetype>(choice.most, fitting.size()));
}

QList<ScoredChunk> takenByTurns(const QList<QList<ScoredChunk>>& lists, int most)
{
    qsizetype longest = 0;
    for (const QList<ScoredChunk>& list : lists)
        longest = std::max(longest, list.size());
    const qsizetype wanted = std::min<qsizetype>(most, std::max(longest, lists.size()));
    QList<ScoredChunk> taken;
    for (qsizetype place = 0; place < longest; ++place) {
        for (const QList<ScoredChunk>& list : lists) {
            if (place < list.size() && taken.size() < wanted && !hasPassage(taken, list[place]))
                taken.append(list[place]);
        }
    }
    return taken;
}
