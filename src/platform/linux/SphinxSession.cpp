/*
 * Feeds samples to a decoder on a worker and reports the text as it changes. `add` and `finish`
 * only change the session's state and call `proceed`, which starts the `decode` coroutine unless
 * one is running. That coroutine takes whatever has been collected until nothing is left, then
 * either ends the session or waits to be started again.
 */
#include "platform/linux/SphinxSession.h"

SphinxSession::SphinxSession(std::shared_ptr<SphinxDecoder> decoder, SpeechRecognizer::End end)
    : m_decoder(std::move(decoder)), m_end(end)
{
    // Lets the decoder begin before there are any samples.
    proceed();
}

void SphinxSession::add(const QByteArray& samples)
{
    if (m_isComplete)
        return;
    m_samples += samples;
    proceed();
}

void SphinxSession::finish()
{
    if (std::exchange(m_isComplete, true))
        return;
    proceed();
}

void SphinxSession::proceed()
{
    if (!m_isDecoding)
        start(decode(this), "Speech recognition");
}

Task<> SphinxSession::decode(QPointer<SphinxSession> session)
{
    session->m_isDecoding = true;
    // Held here, since a worker goes on with it when the session is destroyed.
    std::shared_ptr<SphinxDecoder> held = session->m_decoder;
    SphinxDecoder& decoder = *held;
    if (!std::exchange(session->m_hasBegun, true))
        co_await onWorker([&decoder] { decoder.begin(); });

    // The session may be destroyed during each `co_await`, so the pointer is checked after every
    // one. Samples that arrive while the worker is busy are taken together in the next round.
    while (session && !session->m_samples.isEmpty()) {
        const QByteArray samples = std::exchange(session->m_samples, {});
        const auto heard = co_await onWorker([&decoder, samples] { return decoder.hear(samples); });
        if (session)
            session->take(heard);
    }
    // `m_isDecoding` stays true on this path, so `proceed` can't start another `decode` once the
    // decoder has been given back.
    if (session && session->m_isComplete) {
        const QString text = co_await onWorker([&decoder] { return decoder.end(); });
        if (!session)
            co_return;
        // Free for a session that begins in answer to this one.
        session->m_decoder.reset();
        held.reset();
        Q_EMIT session->ended(text);
    } else if (session) {
        session->m_isDecoding = false;
    }
}

void SphinxSession::take(const SphinxDecoder::Heard& heard)
{
    // Dropping the samples after the pause ends the loop in `decode`, which then sees
    // `m_isComplete` and ends the session as `finish` would.
    if (heard.hasPaused && m_end == SpeechRecognizer::End::atPause) {
        m_isComplete = true;
        m_samples.clear();
    }
    if (heard.text != m_text) {
        m_text = heard.text;
        Q_EMIT this->heard(m_text);
    }
}
