#pragma once

#include "base/Task.h"
#include "knowledge/index/RAGIndex.h"

#include <QDeadlineTimer>
#include <QHash>

/// The vectors for a search, all by the same model.
struct EmbeddedQuery
{
    Embedding text;
    std::optional<Embedding> manner; ///< the vector for the kind of text, if one of the `Manners` was given
    /// The vector of a typical note, to tell rules for a kind of text from notes. Only set together with `manner`.
    std::optional<Embedding> note;
    Embedding baseline; ///< the vector of meaningless words, which passages are compared with
};

/// Gets vectors from the user's own Ollama. There's no other source of them on Linux.
class RAGEmbeddingService : public QObject
{
    Q_OBJECT

public:
    /// If a query doesn't find a model or gets no answer, the following queries don't even try for a while: this many
    /// times as long as the failed one took, but at most 30 seconds. If there's no network, queries fail immediately,
    /// so they work again as soon as it's back.
    explicit RAGEmbeddingService(int pauseFactor = 10) : m_pauseFactor(pauseFactor) {}

    /// Chooses a model for vectors: the one in use if it's still installed, otherwise the best installed one. With
    /// `retryPause`, tries a busy Ollama again, as `embed` does. `listTimeout` is the timeout for listing the models.
    Task<std::optional<EmbeddingModel>> selectBestProvider(std::optional<QString> inUse, std::stop_token stop = {},
                                                           std::chrono::milliseconds retryPause = {},
                                                           std::chrono::milliseconds listTimeout = defaultTimeout);

    /// If the last search for a model found none, searches again.
    Task<> retryIfMissing(std::optional<QString> inUse, std::stop_token stop);

    /// If Ollama is on another computer, checks within two seconds whether it's still there. A request for a vector
    /// would wait much longer, because Ollama may have to load the model first. It lists its models even while it's
    /// busy. During a pause after a failure, returns false immediately.
    Task<bool> isReachable(std::stop_token stop);

    /// Whether the last search for a model found none.
    bool lacksModel() const { return m_lacksModel; }
    /// Why the last search for a model couldn't ask Ollama. Empty if it could.
    QString connectionFailure() const { return m_connectionFailure; }

    /// Returns nothing if the model refuses the text. Throws a RAGError if the model is gone, or if Ollama doesn't
    /// answer after twenty attempts. Ollama may be loading another model, or be busy with a question from the user.
    static Task<std::optional<Embedding>> embed(QString text, EmbeddingModel model,
                                                std::chrono::milliseconds retryPause, std::stop_token stop);

    /// Returns the vectors for searching an index of this model, or nothing if they aren't available right now.
    Task<std::optional<EmbeddedQuery>> embedQuery(QString text, std::optional<QString> inUse, QString manner = {},
                                                  std::stop_token stop = {});

    /// Returns the vector of text that is needed again and again. Each model is only asked for it once.
    Task<std::optional<Embedding>> embedCached(QString text, QString model, std::stop_token stop = {});

Q_SIGNALS:
    /// `lacksModel` or `connectionFailure` has changed.
    void statusChanged();

private:
    static constexpr std::chrono::milliseconds defaultTimeout = 5s;

    /// Looks only among the models that Quorin knows.
    std::optional<QString> knownModel() const;
    std::optional<QString> preferredModel() const;
    std::optional<QString> modelForQuery(const std::optional<QString>& inUse) const;
    bool isInstalled(const QString& model) const;
    void pauseAfter(std::chrono::steady_clock::time_point begin);

    const int m_pauseFactor;
    QDeadlineTimer m_queryPause;
    /// Shorter after an outage. Otherwise, if Ollama is on a computer at home, requests on the road would keep waiting
    /// for it. If it's back, it lists its models within a fraction of a second.
    std::chrono::milliseconds m_timeout = defaultTimeout;
    QHash<std::pair<QString, QString>, Embedding> m_cachedVectors; ///< vectors by model and words
    QStringList
        m_installedModels; ///< found by the last search; cleared after a failure, so that the next query looks again
    std::optional<QString> m_otherModel; ///< an unknown model that can create vectors, according to Ollama
    bool m_lacksModel = false;
    QString m_connectionFailure;
};
