#include "platform/VoiceRecording.h"

#include <cmath>
#include <QPointer>

namespace {
constexpr qsizetype bytesPerSecond = Microphone::sampleRate * sizeof(qint16);
constexpr qsizetype maxBytesWithoutWord = 10 * bytesPerSecond;
} // namespace

VoiceRecording::VoiceRecording(const QString& language, SpeechRecognizer::End end)
    : m_speech(SpeechRecognizer::shared().begin(language, end)), m_microphone(Microphone::shared().begin())
{
    connect(m_microphone.get(), &MicrophoneSession::recorded, this, &VoiceRecording::record);
    connect(m_microphone.get(), &MicrophoneSession::failed, this, [this](const QString& message) {
        Q_EMIT failed(message);
        endSpeech();
    });
    connect(m_speech.get(), &SpeechSession::heard, this, &VoiceRecording::heard);
    connect(m_speech.get(), &SpeechSession::failed, this, &VoiceRecording::failed);
    connect(m_speech.get(), &SpeechSession::ended, this, [this](const QString& text) {
        m_microphone->stop();
        Q_EMIT ended(text);
    });

    static QPointer<VoiceRecording> unattended; // ends at a pause, because nobody is holding a key for it
    if (unattended)
        Q_EMIT unattended->superseded();
    if (end == SpeechRecognizer::End::onPause) {
        unattended = this;
        m_limit = maxBytesWithoutWord;
        connect(this, &VoiceRecording::heard, this, [this] {
            if (m_limit)
                m_limit = m_recorded + maxBytesWithoutWord;
        });
        // Only time out when the recognizer has caught up. Until then, it may not have reached the words yet.
        connect(m_speech.get(), &SpeechSession::caughtUp, this, [this] {
            if (m_limit && m_recorded >= *m_limit) {
                m_limit.reset();
                Q_EMIT timedOut();
            }
        });
        // Queued, so that listeners learn about the time-out before the end.
        connect(this, &VoiceRecording::timedOut, this, &VoiceRecording::finish, Qt::QueuedConnection);
    }
}

void VoiceRecording::finish()
{
    m_microphone->stop(); // this may pass on the last samples
    if (isMuted() && m_zeros == m_recorded)
        Q_EMIT failed(qtTrId("microphone.unusable"));
    endSpeech();
}

bool VoiceRecording::isMuted() const
{
    return m_zeros > bytesPerSecond;
}

void VoiceRecording::endSpeech()
{
    // Too short for a word. The recognizer may still be loading its model, so don't wait for it.
    constexpr qsizetype shortest = bytesPerSecond / 5;
    if (m_recorded < shortest)
        Q_EMIT ended({});
    else
        m_speech->finish();
}

void VoiceRecording::record(const QByteArray& samples)
{
    m_recorded += samples.size();
    m_speech->add(samples);

    double sum = 0;
    const auto* const first = reinterpret_cast<const qint16*>(samples.constData());
    const qsizetype count = samples.size() / qsizetype(sizeof(qint16));
    for (const auto* sample = first; sample != first + count; ++sample)
        sum += double(*sample) * *sample;
    // Speech reaches about a tenth of the maximum amplitude with a built-in microphone.
    constexpr double loud = 3000;
    if (count > 0)
        Q_EMIT levelChanged(std::min(1.0, std::sqrt(sum / double(count)) / loud));

    const bool wasMuted = isMuted();
    m_zeros = sum > 0 ? 0 : m_zeros + samples.size();
    if (isMuted() != wasMuted)
        Q_EMIT muted(isMuted());
}
