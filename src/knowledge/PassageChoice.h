#pragma once

#include "knowledge/RAGEmbeddingService.h"

/// Which passages a request gets.
struct PassageChoice
{
    /// How much closer to the request than to words that say nothing, from 0 to 1. The default keeps whatever may
    /// answer a question.
    double leastGain = 0.05;
    /// How many of the words, from 0 to 1, it has to share with the request. For many models any two French texts are
    /// alike.
    double leastShared = 0;
    int most = std::numeric_limits<int>::max(); ///< beside what a prompt for the model can take
    QString manner = {};                        ///< what fits this comes as well, whatever the request is about
    bool isOrdered = false;     ///< a text about what the user's files know: what they call by its name needs less
    bool leavesMachine = false; ///< then what holds a secret stays here
};

/// By these the user's own rules for a kind of text are found.
namespace Manners {
inline const QString mail = QStringLiteral("How to write e-mails and messages: style and tone, greeting and closing");
inline const QString code = QStringLiteral("How code, scripts and APIs are written: style guide and conventions");
} // namespace Manners

/// The best first; each score is how much closer the passage is than words that say nothing.
QList<ScoredChunk> fittingPassages(const RAGIndex& index, const QString& text, const EmbeddedQuery& query,
                                   const PassageChoice& choice);

/// The first of each list, then the second, and so on: as many as the longest has, and one of each at least.
QList<ScoredChunk> takenByTurns(const QList<QList<ScoredChunk>>& lists, int most);
