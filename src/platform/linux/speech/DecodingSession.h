#pragma once

#include "base/Task.h"
#include "platform/linux/speech/SpeechDecoder.h"
#include "platform/SpeechRecognizer.h"

#include <QPointer>
#include <QThreadPool>

/// Collects samples while a worker thread loads a model or decodes earlier samples. All sessions share one worker, so
/// their decoders can share data without locks.
class DecodingSession : public SpeechSession
{
public:
    /// Called on the worker. If it returns no decoder, the session fails with the message `failure`.
    using OpenDecoder = std::function<std::shared_ptr<SpeechDecoder>()>;

    /// A single thread for all sessions.
    static QThreadPool& worker();

    DecodingSession(OpenDecoder openDecoder, const QString& failure, SpeechRecognizer::End end);

    void add(const QByteArray& samples) override;
    void finish() override;

private:
    static Task<> prepare(QPointer<DecodingSession> session, OpenDecoder openDecoder, QString failure);
    static Task<> decode(QPointer<DecodingSession> session);
    void decodeIfReady();

    const SpeechRecognizer::End m_end;
    /// Null until it has been loaded, and again after the session has ended.
    std::shared_ptr<SpeechDecoder> m_decoder;
    bool m_isDecoding = false;
    bool m_hasAllSamples = false; ///< `finish` was called, or the speaker has paused
    QByteArray m_samples;
    QString m_text;
};
