#pragma once

#include "platform/linux/SphinxDecoder.h"
#include "platform/SpeechRecognizer.h"

/// Writes down English with PocketSphinx.
class SphinxRecognizer : public SpeechRecognizer
{
public:
    explicit SphinxRecognizer(const QString& modelFolder);

    bool knows(const QString& language) const override;
    std::unique_ptr<SpeechSession> begin(const QString& language, End end) override;

private:
    const QString m_modelFolder;
    /// Kept with its model from one session to the next.
    const std::shared_ptr<SphinxDecoder> m_decoder;
};
