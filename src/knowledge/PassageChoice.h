#pragma once

#include "knowledge/RAGEmbeddingService.h"

/// Decides which passages are added to a request.
struct PassageChoice
{
    /// How much closer a passage has to be to the request than to meaningless words, from 0 to 1. The default includes
    /// everything that might answer a question.
    double minGain = 0.05;
    /// How much of the shorter text has to be in both the passage and the request, from 0 to 1. Many models find any
    /// two French texts similar.
    double minShared = 0;
    int maxCount = std::numeric_limits<int>::max(); ///< the model's prompts have their own limit, too
    QString manner = {}; ///< also adds passages that match this, whatever the request is about
    /// The user asks for something to be written about what their files say, so a passage with a name from the request
    /// may be less similar.
    bool isForNewText = false;
    bool leavesComputer = false; ///< the prompt leaves this computer, so passages with secrets aren't included
};

/// Searching for these finds the user's own rules for a kind of text.
namespace Manners {
inline const QString mail = QStringLiteral("How to write e-mails and messages: style and tone, greeting and closing");
inline const QString code = QStringLiteral("How code, scripts and APIs are written: style guide and conventions");
} // namespace Manners

/// Best matches first. The score says how much closer a passage is to the request than to meaningless words.
QList<ScoredChunk> matchingPassages(const RAGIndex& index, const QString& text, const EmbeddedQuery& query,
                                    const PassageChoice& choice);

/// Takes the first passage of each list, then the second, and so on. Returns as many as the longest list has, but at
/// least one from each list.
QList<ScoredChunk> interleaved(const QList<QList<ScoredChunk>>& lists, int maxCount);
