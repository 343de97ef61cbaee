/*
 * Picks the facts that fit into a token budget, best first. Each usable fact gets a score and is
 * sorted into one of two lists, for this format or for any format. The lists are then walked in
 * that order, and facts are taken while tokens remain. Nothing in the store is changed, so marking
 * facts as used is up to the caller.
 */
#include "memory/UserMemoryRetriever.h"

#include <cmath>
#include <QSet>

namespace {
// Points into the caller's list, so it must not outlive that list.
struct Candidate
{
    const UserMemoryFact* fact;
    double score;
    qint64 lastObserved;
};

bool isBefore(const Candidate& one, const Candidate& other)
{
    // Scores within 0.01 of each other count as equal, and the newer fact wins. So 0.500 ties with
    // 0.508, and 0.508 with 0.516, but 0.516 beats 0.500.
    return std::abs(one.score - other.score) > 0.01 ? one.score > other.score : one.lastObserved > other.lastObserved;
}

/// An insertion sort, because `isBefore` isn't transitive, and the standard library's sorts require that.
void insertSorted(QList<Candidate>& sorted, const Candidate& candidate)
{
    // Starts at the end, so a candidate that ties completely stays behind the earlier one.
    qsizetype position = sorted.size();
    while (position > 0 && isBefore(candidate, sorted.at(position - 1)))
        --position;
    sorted.insert(position, candidate);
}
} // namespace

QList<UserMemoryFact> UserMemoryRetriever::retrieve(const QList<UserMemoryFact>& facts, const TextFormat& format,
                                                    qsizetype budget)
{
    const QDateTime now = QDateTime::currentDateTimeUtc();
    const QDateTime threeMonthsAgo = now.addDays(-90);
    const QDateTime lastWeek = now.addDays(-7);
    const QString formatName = format.name();
    QList<Candidate> specific, general;
    for (const UserMemoryFact& fact : facts) {
        // Recent use keeps a fact current, even if it hasn't been observed for three months.
        const bool isCurrent = fact.lastObserved > threeMonthsAgo || (fact.lastUsed && *fact.lastUsed > threeMonthsAgo);
        if (!fact.isActive || fact.confidence < 0.3 || !isCurrent || (fact.appContext && fact.appContext != formatName))
            continue;
        // A fact with 0.6 that was observed yesterday scores 0.75 and comes before an older one
        // with 0.7.
        const double score = fact.confidence + (fact.lastObserved > lastWeek ? 0.15 : 0);
        insertSorted(fact.appContext ? specific : general, {&fact, score, fact.lastObserved.toMSecsSinceEpoch()});
    }

    // If a fact is too long for the rest of the budget, a shorter one may still fit.
    QList<UserMemoryFact> chosen;
    QSet<QString> chosenContents;
    for (const Candidate& candidate : specific + general) {
        const qsizetype tokens = candidate.fact->estimatedTokens();
        // With a budget of 50, facts of 40, 20 and 10 tokens give the first and the third. If a
        // specific and a general fact have the same content, the first one taken blocks the other.
        if (tokens <= budget && !chosenContents.contains(candidate.fact->content)) {
            budget -= tokens;
            chosenContents.insert(candidate.fact->content);
            chosen.append(*candidate.fact);
        }
    }
    return chosen;
}
