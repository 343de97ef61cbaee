#include "platform/VoiceRecording.h"

#include <cmath>
#include <QPointer>

namespace {
constexpr qsizetype bytesPerSecond = Microphone::sampleRate * sizeof(qint16);
constexpr qsizetype maxBytesWithoutWord = 10 * bytesPerSecond;
/// Longer than the overlay's countdown, during which users who have finished speaking may still hold the keys.
constexpr qsizetype longestPause = 6 * bytesPerSecond;
constexpr double loud = 3000; ///< with a built-in microphone, speech reaches about a tenth of the maximum amplitude
constexpr double quiet = 30;  ///< the speech recognizer doesn't notice a voice that is quieter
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
    const bool wasAlwaysMuted = m_zeros > bytesPerSecond && m_zeros == m_recorded;
    if (wasAlwaysMuted || m_zeros > longestPause)
        Q_EMIT failed(m_obstacle);
    endSpeech();
}

QString VoiceRecording::obstacle() const
{
    if (m_zeros > bytesPerSecond)
        return qtTrId("microphone.silent");
    if (m_recorded > bytesPerSecond * 3 / 2 && m_loudest < quiet) // many users take a breath before they speak
        return qtTrId("microphone.quiet");
    return {};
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
    const double volume = count > 0 ? std::sqrt(sum / double(count)) : 0;
    m_loudest = std::max(m_loudest, volume);
    m_zeros = sum > 0 ? 0 : m_zeros + samples.size();
    Q_EMIT levelChanged(std::min(1.0, volume / loud));
    if (const QString reason = obstacle(); std::exchange(m_obstacle, reason) != reason)
        Q_EMIT unheard(reason);
}
