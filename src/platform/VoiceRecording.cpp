#include "platform/VoiceRecording.h"

#include <cmath>
#include <QPointer>

namespace {
constexpr qsizetype bytesPerSecond = Microphone::sampleRate * sizeof(qint16);
constexpr qsizetype maxBytesWithoutWord = 10 * bytesPerSecond;
/// Longer than the overlay's countdown, during which users who have finished speaking may still hold the keys.
constexpr qsizetype longestPause = 6 * bytesPerSecond;
constexpr double loudVolume =
    3000; ///< with a built-in microphone, speech reaches about a tenth of the maximum amplitude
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
        m_maxBytes = maxBytesWithoutWord;
        connect(this, &VoiceRecording::heard, this, [this] {
            if (m_maxBytes)
                m_maxBytes = m_recordedBytes + maxBytesWithoutWord;
        });
        // Only time out when the recognizer has caught up. Until then, it may not have reached the words yet.
        connect(m_speech.get(), &SpeechSession::caughtUp, this, [this] {
            if (m_maxBytes && m_recordedBytes >= *m_maxBytes) {
                m_maxBytes.reset();
                Q_EMIT timedOut();
            }
        });
        // Queued, so that listeners learn about the time-out before the end.
        connect(this, &VoiceRecording::timedOut, this, &VoiceRecording::finish, Qt::QueuedConnection);
    }
}

void VoiceRecording::finish()
{
    // Many users let go while they're still finishing a word.
    if (m_volume > m_maxVolume / 10)
        callAfter(150ms, this, [this] { stop(); });
    else
        stop();
}

void VoiceRecording::stop()
{
    m_microphone->stop(); // this may pass on the last samples
    if (!m_obstacle.isEmpty())
        Q_EMIT failed(m_obstacle);
    endSpeech();
}

void VoiceRecording::endSpeech()
{
    // Too short for a word. The recognizer may still be loading its model, so don't wait for it.
    constexpr qsizetype shortest = bytesPerSecond / 5;
    if (m_recordedBytes < shortest)
        Q_EMIT ended({});
    else
        m_speech->finish();
}

void VoiceRecording::record(const QByteArray& samples)
{
    m_recordedBytes += samples.size();
    m_speech->add(samples);

    double sum = 0;
    const auto* const first = reinterpret_cast<const qint16*>(samples.constData());
    const qsizetype count = samples.size() / qsizetype(sizeof(qint16));
    for (const auto* sample = first; sample != first + count; ++sample)
        sum += double(*sample) * *sample;
    m_volume = count > 0 ? std::sqrt(sum / double(count)) : 0;
    m_maxVolume = std::max(m_maxVolume, m_volume);
    m_zeroBytes = sum > 0 ? 0 : m_zeroBytes + samples.size();
    Q_EMIT levelChanged(std::min(1.0, m_volume / loudVolume));
    // Noise suppression can make pauses completely silent.
    const qsizetype longestSilence = m_zeroBytes == m_recordedBytes ? bytesPerSecond : longestPause;
    const QString reason = m_zeroBytes > longestSilence ? qtTrId("microphone.silent") : QString();
    if (std::exchange(m_obstacle, reason) != reason)
        Q_EMIT obstacleChanged(reason);
}
