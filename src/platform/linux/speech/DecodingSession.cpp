#include "platform/linux/speech/DecodingSession.h"

#include "platform/Microphone.h"

#include <QCoreApplication>
#include <QtConcurrentRun>

namespace {
/// A backlog is decoded in small steps, so that pauses in it are noticed, and neither another session nor quitting has
/// to wait long.
constexpr qsizetype bytesOfStep = Microphone::sampleRate * sizeof(qint16) / 4;

auto onSpeechWorker(auto function)
{
    return QtConcurrent::run(&DecodingSession::worker(), std::move(function));
}
} // namespace

QThreadPool& DecodingSession::worker()
{
    // Don't use `onWorker`: the application has to own this pool, because it waits for its own pools when it quits. An
    // engine crashes if its static objects are destroyed while it's decoding.
    static QThreadPool* const pool = [] {
        auto* created = new QThreadPool(QCoreApplication::instance());
        created->setMaxThreadCount(1);
        return created;
    }();
    return *pool;
}

DecodingSession::DecodingSession(OpenDecoder openDecoder, const QString& failure, SpeechRecognizer::End end)
    : m_end(end)
{
    start(prepare(this, std::move(openDecoder), failure), "Loading speech recognition");
}

void DecodingSession::add(const QByteArray& samples)
{
    if (m_hasAllSamples)
        return;
    m_samples += samples;
    decodeIfReady();
}

void DecodingSession::finish()
{
    m_hasAllSamples = true;
    decodeIfReady();
}

void DecodingSession::decodeIfReady()
{
    if (m_decoder && !m_isDecoding)
        start(decode(this), "Speech recognition");
}

Task<> DecodingSession::prepare(QPointer<DecodingSession> session, OpenDecoder openDecoder, QString failure)
{
    // Return first, or the session could fail before anything is connected to its signals.
    co_await sleepFor(0ms);
    if (!session)
        co_return;
    const std::shared_ptr<SpeechDecoder> decoder = co_await onSpeechWorker(std::move(openDecoder));
    if (session && decoder) {
        session->m_decoder = decoder;
        session->decodeIfReady();
    } else if (session) {
        session->m_hasAllSamples = true;
        Q_EMIT session->failed(failure);
        if (session)
            Q_EMIT session->ended({});
    }
}

Task<> DecodingSession::decode(QPointer<DecodingSession> session)
{
    session->m_isDecoding = true;
    // Keep the decoder alive, because the worker continues with it even if the session is destroyed.
    std::shared_ptr<SpeechDecoder> sharedDecoder = session->m_decoder;
    SpeechDecoder& decoder = *sharedDecoder;

    while (session && !session->m_samples.isEmpty()) {
        const QByteArray step = session->m_samples.left(bytesOfStep);
        session->m_samples.remove(0, step.size());
        const bool hasPaused = co_await onSpeechWorker([&decoder, step] {
            decoder.feed({reinterpret_cast<const qint16*>(step.constData()), step.size() / sizeof(qint16)});
            return decoder.hasPaused();
        });
        if (!session)
            co_return;
        if (hasPaused && session->m_end == SpeechRecognizer::End::onPause) {
            session->m_hasAllSamples = true;
            session->m_samples.clear();
        }
        // While there's a backlog, skip the preview, because decoding it would delay the final text.
        if (session->m_hasAllSamples || session->m_samples.size() >= bytesOfStep)
            continue;
        const QString text = co_await onSpeechWorker([&decoder] { return decoder.textSoFar(); });
        if (session && std::exchange(session->m_text, text) != text)
            Q_EMIT session->heard(text);
        if (session)
            Q_EMIT session->caughtUp();
    }
    if (session && session->m_hasAllSamples) {
        const QString text = co_await onSpeechWorker([&decoder] { return decoder.end(); });
        if (!session)
            co_return;
        // Release the decoder now, so that a session that starts in response to this one can use it.
        session->m_decoder.reset();
        sharedDecoder.reset();
        Q_EMIT session->ended(text);
    } else if (session) {
        session->m_isDecoding = false;
    }
}
