/*
 * Gives each speech session a PocketSphinx decoder, reusing the one that was loaded with the
 * recognizer unless something else still holds it.
 */
#include "platform/linux/SphinxRecognizer.h"

#include "platform/linux/SphinxSession.h"

#include <QFile>
#include <QLocale>

using namespace Qt::StringLiterals;

std::unique_ptr<SpeechRecognizer> SpeechRecognizer::forThisDesktop()
{
    return std::make_unique<SphinxRecognizer>(u"/usr/share/pocketsphinx/model/en-us"_s);
}

SphinxRecognizer::SphinxRecognizer(const QString& modelFolder)
    : m_modelFolder(modelFolder), m_decoder(std::make_shared<SphinxDecoder>(modelFolder))
{
}

bool SphinxRecognizer::knows(const QString& language) const
{
    return QLocale(language).language() == QLocale::English && QFile::exists(m_modelFolder + "/en-us.lm.bin"_L1);
}

std::unique_ptr<SpeechSession> SphinxRecognizer::begin(const QString&, End end)
{
    // A count of 1 means that only this recognizer holds the decoder. A running session, or a
    // worker that outlives one, holds it too, and then the new session loads a decoder of its own
    // from the same folder.
    const bool isFree = m_decoder.use_count() == 1;
    return std::make_unique<SphinxSession>(isFree ? m_decoder : std::make_shared<SphinxDecoder>(m_modelFolder), end);
}
