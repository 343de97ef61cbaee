#pragma once

#include "platform/linux/speech/SpeechDecoder.h"

struct ps_decoder_s;

/// PocketSphinx with its model for English. It returns words without punctuation, and many are wrong, but it comes with
/// the system.
class SphinxDecoder : public SpeechDecoder
{
public:
    explicit SphinxDecoder(const QString& modelFolder);
    ~SphinxDecoder() override;
    Q_DISABLE_COPY_MOVE(SphinxDecoder)

    /// Forgets everything it heard before. The first call loads the model. Returns false if that fails.
    bool begin();

    void feed(std::span<const qint16> samples) override;
    bool hasPaused() const override;
    QString textSoFar() override;
    QString end() override;

private:
    void load();
    void endUtterance();
    QString utterance() const;

    const QByteArray m_modelFolder;
    ps_decoder_s* m_decoder = nullptr;
    bool m_isInUtterance = false;
    /// The text of all utterances that have ended.
    QString m_text;
    bool m_isSpeaking = false;
    qsizetype m_silentSamples = 0;
};
