#pragma once

#include "base/Task.h"
#include "knowledge/index/RAGIndex.h"

#include <QDeadlineTimer>
#include <QHash>

/// All by the same model.
struct EmbeddedQuery
{
    Embedding words;
    std::optional<Embedding> manner; ///< of the standing words that were asked for
    std::optional<Embedding> note;   ///< of what most notes are, which rules for a manner are not: comes with that
    Embedding idle;                  ///< of words that say nothing
};

/// Vectors from the user's own Ollama. There is no other source of them on this platform.
class RAGEmbeddingService : public QObject
{
    Q_OBJECT

public:
    /// After a query that found no model or got no answer, others don't try for the length of the pause.
    explicit RAGEmbeddingService(std::chrono::milliseconds pause = 30s) : m_pauseLength(pause) {}

    /// Looks for a model that gives vectors: the one in use while it is installed, else the best that is. With a pause,
    /// a busy Ollama is tried again, as in `embed`.
    Task<std::optional<EmbeddingModel>> selectBestProvider(std::optional<QString> inUse, std::stop_token stop = {},
                                                           std::chrono::milliseconds retryPause = {});

    /// Whether the last look found none.
    bool isMissing() const { return m_isMissing; }

    /// Nothing for a text that the model refuses. Throws a RAGError when the model is gone, or Ollama stays silent at
    /// twenty tries: it may be loading another model, or be busy with the user's own question.
    static Task<std::optional<Embedding>> embed(QString text, EmbeddingModel model,
                                                std::chrono::milliseconds retryPause, std::stop_token stop);

    /// The vectors to search an index of this model with, if they can be had now.
    Task<std::optional<EmbeddedQuery>> embedQuery(QString text, std::optional<QString> inUse, QString manner = {},
                                                  std::stop_token stop = {});

    /// The vector of words that come again and again: a model is asked for it once.
    Task<std::optional<Embedding>> embedStanding(QString words, QString model, std::stop_token stop = {});

Q_SIGNALS:
    void isMissingChanged();

private:
    /// Of those that Quorin knows.
    std::optional<QString> knownModel() const;
    std::optional<QString> preferredModel() const;
    std::optional<QString> modelForQuery(const std::optional<QString>& inUse) const;
    bool isInstalled(const QString& model) const;

    const std::chrono::milliseconds m_pauseLength;
    QDeadlineTimer m_pause;
    QHash<std::pair<QString, QString>, Embedding> m_standing; ///< by model and words
    QStringList m_installed; ///< as of the last look; forgotten at a failure, so that the next query looks again
    std::optional<QString> m_otherModel; ///< that gives vectors, too, by what Ollama says
    bool m_isMissing = false;
};
