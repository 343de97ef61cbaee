/*
 * Loads PocketSphinx at run time and turns a stream of 16-bit samples into text. `begin` has to
 * return true before `feed` is called, since `feed` passes the decoder on without a check. `feed`
 * splits the sound into utterances, and each one that ends adds its words to `m_text`. `textSoFar`
 * appends the current guess for the open utterance without ending it, whereas `end` closes it
 * first.
 */
#include "platform/linux/speech/SphinxDecoder.h"

#include "base/LazyLibrary.h"
#include "base/Log.h"
#include "platform/Microphone.h"

#include <pocketsphinx.h>
#include <sphinxbase/err.h>

using namespace Qt::StringLiterals;

namespace {

constexpr LazyLibrary library{"pocketsphinx", 3}; // this also loads sphinxbase, LAPACK, and the Fortran runtime

constexpr size_t blockSize = 1024;

/// The decoder notices silence only after half a second.
constexpr qsizetype pauseSamples = Microphone::sampleRate;

} // namespace

SphinxDecoder::SphinxDecoder(const QString& modelFolder) : m_modelFolder(modelFolder.toLocal8Bit()) {}

SphinxDecoder::~SphinxDecoder()
{
    if (m_decoder)
        LOADED(library, ps_free)(m_decoder);
}

void SphinxDecoder::load()
{
    if (!LOADED(library, ps_init))
        return logLine(u"PocketSphinx is not installed"_s);
    // A null file turns off PocketSphinx's own log. This comes before `ps_init`, which would
    // otherwise report on everything it loads.
    LOADED(library, err_set_logfp)(nullptr);
    // Turn off the extra passes over the whole utterance: they don't find any more words, and the user would have to
    // wait.
    cmd_ln_t* options = LOADED(library, cmd_ln_init)(nullptr, LOADED(library, ps_args)(), true,                    //
                                                     "-hmm", (m_modelFolder + "/en-us").constData(),               //
                                                     "-lm", (m_modelFolder + "/en-us.lm.bin").constData(),         //
                                                     "-dict", (m_modelFolder + "/cmudict-en-us.dict").constData(), //
                                                     "-fwdflat", "no", "-bestpath", "no", nullptr);
    m_decoder = LOADED(library, ps_init)(options);
    LOADED(library, cmd_ln_free_r)(options);
    logLine(m_decoder ? u"Listening with PocketSphinx"_s : u"PocketSphinx's model can't be loaded"_s);
}

bool SphinxDecoder::begin()
{
    if (!m_decoder)
        load();
    // An utterance left over from last time adds its words to `m_text` when it ends, so clear the
    // text only afterwards.
    endUtterance();
    m_text.clear();
    m_isSpeaking = false;
    m_silentSamples = 0;
    return m_decoder && LOADED(library, ps_start_stream)(m_decoder) == 0;
}

void SphinxDecoder::feed(std::span<const qint16> samples)
{
    while (!samples.empty()) {
        if (!std::exchange(m_isInUtterance, true))
            LOADED(library, ps_start_utt)(m_decoder);
        // Speech is checked after each block, so a pause inside a long buffer is noticed too: 2500
        // samples are handled as 1024, 1024, and 452.
        const size_t count = std::min(samples.size(), blockSize);
        LOADED(library, ps_process_raw)(m_decoder, samples.data(), count, false, false);
        samples = samples.subspan(count);

        const bool wasSpeaking = std::exchange(m_isSpeaking, LOADED(library, ps_get_in_speech)(m_decoder));
        m_silentSamples = m_isSpeaking ? 0 : m_silentSamples + count;
        // End the utterance at each pause, because long ones become slow.
        if (wasSpeaking && !m_isSpeaking)
            endUtterance();
    }
}

bool SphinxDecoder::hasPaused() const
{
    return !m_text.isEmpty() && m_silentSamples >= pauseSamples;
}

QString SphinxDecoder::textSoFar()
{
    return m_text + utterance();
}

QString SphinxDecoder::end()
{
    endUtterance();
    return m_text;
}

void SphinxDecoder::endUtterance()
{
    if (!m_isInUtterance)
        return;
    LOADED(library, ps_end_utt)(m_decoder);
    // Take the words after `ps_end_utt`, when they are final, but before the flag is reset,
    // because `utterance` returns nothing without it.
    m_text += utterance();
    m_isInUtterance = false;
}

QString SphinxDecoder::utterance() const
{
    if (!m_isInUtterance)
        return {};
    int32 score = 0;
    // PocketSphinx returns null if it has no words yet, which becomes an empty string.
    const QString words = QString::fromUtf8(LOADED(library, ps_get_hyp)(m_decoder, &score));
    return m_text.isEmpty() || words.isEmpty() ? words : ' '_L1 + words;
}
