#pragma once

#include "base/Task.h"
#include "ui/controls/IconButton.h"

class VoiceRecording;

/// Lets the user speak a question into a field, behind what they have typed there. The recording ends at their pause or
/// at a second click, and never outlasts the button's being on the screen. Without a microphone or a recogniser it is
/// disabled and tells why.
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
    /// Ends the recording unsent. What was heard stays in the field.
    void stopListening();
    /// To be called whenever the field's text changes: what somebody else puts there ends the recording, and stays.
    void noticeEdit();

Q_SIGNALS:
    void listeningChanged();
    /// The field holds a whole question, to be sent.
    void spoken();

protected:
    bool event(QEvent* event) override;

private:
    void startListening();
    void showWords(const QString& words);
    void end(const QString& words);
    void dropRecording();
    Task<> checkAvailability();
    void showState();

    const Field m_field;
    std::unique_ptr<VoiceRecording> m_recording;
    QString m_typed;        ///< what stood in the field
    QString m_shown;        ///< with what was heard behind it
    bool m_maySend = false; ///< until something but the user ends the recording
    QString m_problem;      ///< why nothing can be recorded
};
