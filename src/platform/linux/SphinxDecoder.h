#pragma once

#include <QByteArray>
#include <QString>

struct ps_decoder_s;

/// PocketSphinx with its model for English. It is slow to load and to decode: use it from workers, one at a time.
class SphinxDecoder
{
public:
    struct Heard
    {
        QString text;           ///< Since `begin`.
        bool hasPaused = false; ///< The speaker has been silent for 1.5 s after the last word.
    };

    explicit SphinxDecoder(const QString& modelFolder);
    ~SphinxDecoder();
    Q_DISABLE_COPY_MOVE(SphinxDecoder)

    /// Forgets what was heard before. The first call loads the model.
    void begin();
    Heard hear(const QByteArray& samples);
    QString end();

private:
    void load();
    void endUtterance();
    QString utterance() const;

    const QByteArray m_modelFolder;
    ps_decoder_s* m_decoder = nullptr;
    bool m_isInUtterance = false;
    /// All utterances that have ended.
    QString m_text;
    bool m_isSpeaking = false;
    qsizetype m_silentSamples = 0;
};
