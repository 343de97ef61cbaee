#pragma once

#include <chrono>
#include <QObject>

class OllamaTurn;

/// Ollama usually answers one request at a time. This shows what the others are waiting for, and when nobody needs it.
class OllamaQueue : public QObject
{
    Q_OBJECT

public:
    static OllamaQueue& shared();

    bool isBusy() const { return !m_turns.isEmpty(); }
    /// How long nobody has needed a model on the user's own computers. Zero while Ollama is answering.
    std::chrono::milliseconds idleTime() const;
    /// Call this when somebody needs a model, or will soon.
    void noteUse();

Q_SIGNALS:
    void used();
    /// A request is being sent.
    void asked(const QString& server, const QString& model, const QString& prompt);

private:
    friend OllamaTurn;
    QList<OllamaTurn*> m_turns;
    std::chrono::steady_clock::time_point m_lastUse;
};

/// A request to an Ollama server. It must exist until the answer is complete.
class OllamaTurn : public QObject
{
public:
    OllamaTurn(const QString& server, bool isForChat);
    ~OllamaTurn() override;

    /// Call this when the answer begins. Until then, windows say which other answer it's waiting for.
    void noteAnswer();
    /// The rest of the time limit for a silent model. The wait for other answers doesn't count.
    std::chrono::milliseconds timeLeft(std::chrono::milliseconds limit) const;

private:
    void explainWait();

    const QString m_server;
    const bool m_isForChat;
    QList<OllamaTurn*> m_earlier; ///< the requests that Ollama answers first
    std::chrono::steady_clock::time_point m_beginning = std::chrono::steady_clock::now();
    std::unique_ptr<QObject> m_reason;
};
