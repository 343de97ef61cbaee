#include "platform/VoiceRecording.h"

#include "platform/Microphone.h"

#include <cmath>

VoiceRecording::VoiceRecording(const QString& language, SpeechRecognizer::End end)
    : m_session(SpeechRecognizer::shared().begin(language, end))
{
    Microphone& microphone = Microphone::shared();
    connect(&microphone, &Microphone::recorded, this, &VoiceRecording::record);
    connect(&microphone, &Microphone::failed, this, [this](const QString& message) {
        Q_EMIT failed(message);
        m_session->finish();
    });
    connect(m_session.get(), &SpeechSession::heard, this, &VoiceRecording::heard);
    connect(m_session.get(), &SpeechSession::ended, this, [this](const QString& text) {
        Microphone::shared().stop();
        Q_EMIT ended(text);
    });
    microphone.start();
}

VoiceRecording::~VoiceRecording()
{
    Microphone::shared().stop();
}

void VoiceRecording::finish()
{
    Microphone::shared().stop();
    m_session->finish();
}

void VoiceRecording::record(const QByteArray& samples)
{
    m_session->add(samples);

    double sum = 0;
    const auto* const first = reinterpret_cast<const qint16*>(samples.constData());
    const qsizetype count = samples.size() / qsizetype(sizeof(qint16));
    for (const auto* sample = first; sample != first + count; ++sample)
        sum += double(*sample) * *sample;
    // Speech into a built-in microphone has about a tenth of the greatest amplitude.
    constexpr double loud = 3000;
    if (count > 0)
        Q_EMIT levelChanged(std::min(1.0, std::sqrt(sum / double(count)) / loud));
}
