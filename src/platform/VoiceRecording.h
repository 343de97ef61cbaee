#pragma once

#include "platform/Microphone.h"
#include "platform/SpeechRecognizer.h"

/// Writes down what the user says, from now until `finish` or, if so wished, until they pause. Ends without a word when
/// it is destroyed.
class VoiceRecording : public QObject
{
    Q_OBJECT

public:
    VoiceRecording(const QString& language, SpeechRecognizer::End end);

    void finish();

    /// Whether the microphone has begun. A wireless headset may take two seconds.
    bool isHearing() const { return m_recorded > 0; }

Q_SIGNALS:
    /// All text so far; its last words can still change.
    void heard(const QString& text);
    /// How loud it is, from 0 to 1.
    void levelChanged(double level);
    /// For a second the microphone has given nothing but zeros, as a muted one does; or it no longer does. Some filters
    /// against noise make pauses of zeros, so the recording goes on.
    void muted(bool isMuted);
    /// The microphone is off. The whole text, empty when nobody spoke.
    void ended(const QString& text);
    /// The microphone or the recogniser failed; `ended` follows with what was heard until then. The message is for the
    /// user.
    void failed(const QString& message);

    // Only for one that ends at a pause, since nobody holds a key for it.

    /// Another recording has begun, whose words are not meant for this one.
    void superseded();
    /// No word has come for ten seconds; `ended` follows.
    void timedOut();

private:
    void record(const QByteArray& samples);
    bool isMuted() const;
    void endSpeech();

    const std::unique_ptr<SpeechSession> m_speech;
    const std::unique_ptr<MicrophoneSession> m_microphone;
    qsizetype m_recorded = 0;         ///< in bytes
    qsizetype m_zeros = 0;            ///< of them, the last ones
    std::optional<qsizetype> m_limit; ///< of `m_recorded`, unless a word comes before
};
