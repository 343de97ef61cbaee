#pragma once

#include "base/Task.h"
#include "ui/controls/IconButton.h"

class VoiceRecording;

/// Lets the user dictate a question into a field, after any text that they've typed. Recording ends when they pause,
/// when they click again, or when the button disappears. If there's no microphone or speech recognition, the button is
/// disabled and says why.
class VoiceInputButton : public IconButton
{
    Q_OBJECT

public:
    struct Field
    {
        std::function<QString()> text;
        std::function<void(const QString&)> setText;
    };

    explicit VoiceInputButton(Field field);
    ~VoiceInputButton() override;

    bool isListening() const { return bool(m_recording); }
    /// Stops recording without sending the question. The recognized text stays in the field.
    void stopListening();
    /// Call this whenever the text in the field changes. Unless the button itself changed the text, the recording ends,
    /// and the new text stays.
    void noticeEdit();

Q_SIGNALS:
    void listeningChanged();
    /// The field contains a complete question, which should be sent.
    void spoken();

protected:
    bool event(QEvent* event) override;

private:
    void startListening();
    void showWords(const QString& text);
    void end(const QString& text);
    void dropRecording();
    Task<> checkAvailability();
    void showState();

    const Field m_field;
    std::unique_ptr<VoiceRecording> m_recording;
    QString m_typed;        ///< the text that was already in the field
    QString m_shown;        ///< `m_typed`, followed by the recognized text
    bool m_maySend = false; ///< false if something other than the user ended the recording
    QString m_problem;      ///< why recording isn't possible
};
