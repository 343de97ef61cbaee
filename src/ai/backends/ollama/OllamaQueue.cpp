/*
 * Keeps a list of the running requests to Ollama, and the time when a model was last needed. An
 * `OllamaTurn` adds itself to the list when it's created and removes itself when it's destroyed.
 * In between, it watches the earlier turns for the same server and shows a reason for waiting
 * until they're gone or its own answer begins.
 */
#include "ai/backends/ollama/OllamaQueue.h"

#include "ui/labels/WaitReason.h"

using namespace std::chrono;

OllamaQueue& OllamaQueue::shared()
{
    static auto* const instance = new OllamaQueue;
    return *instance;
}

milliseconds OllamaQueue::idleTime() const
{
    return isBusy() ? 0ms : duration_cast<milliseconds>(steady_clock::now() - m_lastUse);
}

void OllamaQueue::noteUse()
{
    m_lastUse = steady_clock::now();
    Q_EMIT used();
}

OllamaTurn::OllamaTurn(const QString& server, bool isForChat) : m_server(server), m_isForChat(isForChat)
{
    OllamaQueue& queue = OllamaQueue::shared();
    for (OllamaTurn* earlier : std::as_const(queue.m_turns)) {
        if (earlier->m_server != server)
            continue;
        m_earlier.append(earlier);
        connect(earlier, &QObject::destroyed, this, [this, earlier] {
            // After `noteAnswer`, the list is empty, so the end of an earlier turn mustn't show a
            // reason again.
            if (!m_earlier.removeOne(earlier))
                return;
            // The time limit starts again whenever an earlier turn ends.
            m_beginning = steady_clock::now();
            explainWait();
        });
    }
    // Added after the loop, so that the turn doesn't wait for itself.
    queue.m_turns.append(this);
    queue.noteUse(); // may end requests that nobody is waiting for
    explainWait();
}

OllamaTurn::~OllamaTurn()
{
    OllamaQueue& queue = OllamaQueue::shared();
    queue.m_turns.removeOne(this);
    queue.m_lastUse = steady_clock::now();
}

void OllamaTurn::noteAnswer()
{
    m_earlier.clear(); // some servers answer several requests at once
    m_reason.reset();
}

void OllamaTurn::explainWait()
{
    m_reason.reset();
    if (m_earlier.isEmpty())
        return;
    const QString reason = m_earlier.first()->m_isForChat ? qtTrId("loading.chat") : qtTrId("loading.otherRequest");
    m_reason = WaitReason::shared().hold(reason, 500ms,
                                         m_isForChat ? WaitReason::Where::inChat : WaitReason::Where::outsideChat);
}

milliseconds OllamaTurn::timeLeft(milliseconds limit) const
{
    return m_earlier.isEmpty() ? limit - duration_cast<milliseconds>(steady_clock::now() - m_beginning) : limit;
}
