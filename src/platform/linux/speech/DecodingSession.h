#pragma once

#include "base/Task.h"
#include "platform/linux/speech/SpeechDecoder.h"
#include "platform/SpeechRecognizer.h"

#include <QPointer>
#include <QThreadPool>

/// Collects samples while a worker loads a model or decodes those before them. All sessions share one worker, so what
/// their decoders share needs no lock.
class DecodingSession : public SpeechSession
{
    Q_OBJECT

public:
    /// Called on the worker. When it gives no decoder, the session fails with `failure`.
    using Open = std::function<std::shared_ptr<SpeechDecoder>()>;

    /// Its one thread works for all sessions.
    static QThreadPool& worker();

    DecodingSession(Open open, const QString& failure, SpeechRecognizer::End end);

    void add(const QByteArray& samples) override;
    void finish() override;

private:
    static Task<> prepare(QPointer<DecodingSession> session, Open open, QString failure);
    static Task<> decode(QPointer<DecodingSession> session);
    void proceed();

    const SpeechRecognizer::End m_end;
    /// Null until it is open, and again when the session has ended.
    std::shared_ptr<SpeechDecoder> m_decoder;
    bool m_isDecoding = false;
    bool m_isComplete = false;
    QByteArray m_samples;
    QString m_text;
};
