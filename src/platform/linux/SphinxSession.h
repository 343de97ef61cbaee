#pragma once

#include "base/Task.h"
#include "platform/linux/SphinxDecoder.h"
#include "platform/SpeechRecognizer.h"

#include <QPointer>

/// Collects samples while a worker decodes those before them.
class SphinxSession : public SpeechSession
{
    Q_OBJECT

public:
    /// Nothing else may use the decoder until the session has ended.
    SphinxSession(std::shared_ptr<SphinxDecoder> decoder, SpeechRecognizer::End end);

    void add(const QByteArray& samples) override;
    void finish() override;

private:
    static Task<> decode(QPointer<SphinxSession> session);
    void proceed();
    void take(const SphinxDecoder::Heard& heard);

    /// Given back when the session ends.
    std::shared_ptr<SphinxDecoder> m_decoder;
    const SpeechRecognizer::End m_end;
    bool m_hasBegun = false;
    bool m_isDecoding = false;
    bool m_isComplete = false;
    QByteArray m_samples;
    QString m_text;
};
