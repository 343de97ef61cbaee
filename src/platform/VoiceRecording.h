#pragma once

#include "platform/Microphone.h"
#include "platform/SpeechRecognizer.h"

/// Turns what the user says into text, from now until `finish` is called, or until they pause if that was requested.
/// Destroying it ends the recording without any signal.
class VoiceRecording : public QObject
{
    Q_OBJECT

public:
    VoiceRecording(const QString& language, SpeechRecognizer::End end);

    void finish();

    /// Whether the microphone has started. A wireless headset may need two seconds.
    bool isMicrophoneOn() const { return m_recordedBytes > 0; }

Q_SIGNALS:
    /// The complete text so far. Its last words may still change.
    void heard(const QString& text);
    /// The volume, from 0 to 1.
    void levelChanged(double level);
    /// Why the user can't be heard: the microphone seems to be muted. Empty when they can be heard again. The recording
    /// continues, because some noise filters replace pauses with silence.
    void obstacleChanged(const QString& reason);
    /// The microphone is off. This is the final text, which is empty if nobody spoke.
    void ended(const QString& text);
    /// The microphone or the recognizer has failed. `ended` will follow with the text so far. The message is for the
    /// user.
    void failed(const QString& message);

    // These signals are only sent if the recording ends at a pause, because nobody is holding a key for it.

    /// Another recording has started, and its words aren't meant for this one.
    void superseded();
    /// There hasn't been a word for ten seconds. `ended` will follow.
    void timedOut();

private:
    void record(const QByteArray& samples);
    void stop();
    void endSpeech();

    const std::unique_ptr<SpeechSession> m_speech;
    const std::unique_ptr<MicrophoneSession> m_microphone;
    qsizetype m_recordedBytes = 0;
    qsizetype m_zeroBytes = 0; ///< how many bytes of silence were recorded since the last sound
    double m_volume = 0;       ///< of the last samples
    double m_maxVolume = 0;
    QString m_obstacle;                  ///< why the user can't be heard
    std::optional<qsizetype> m_maxBytes; ///< the recording ends at this size, unless a word is heard before
};
