#pragma once

#include "storage/ChatAttachment.h"
#include "ui/DynamicBackgroundView.h"

class Button;
class ChatInputView;
class PendingAttachments;
class Spinner;
class VoiceInputButton;

/// The area for typing or dictating a question, attaching files, and choosing the model that answers.
class Composer : public DynamicBackgroundView
{
    Q_OBJECT

public:
    Composer();

    /// While an answer is on its way, the next question can be typed, but not sent.
    void setAnswering(bool isAnswering);
    void setPlaceholder(const QString& text);
    void attach(const QStringList& paths);
    /// Puts back a question that wasn't sent, unless the user has already started another one.
    void putBack(const QString& question, const QList<ChatAttachment>& attachments);

Q_SIGNALS:
    void questionAsked(const QString& question, const QList<ChatAttachment>& attachments);
    /// The user wants to cancel the answer.
    void endRequested();

private:
    void chooseFiles();
    void send();
    bool hasText() const;
    void saveDraft();
    /// Shows what the user was typing when Quorin quit, once that can be read.
    void restoreDraft();
    void showState();

    PendingAttachments* m_attachments;
    ChatInputView* m_input;
    VoiceInputButton* m_voice;
    Button* m_send;
    Button* m_stop;
    Spinner* m_spinner;
    bool m_isAnswering = false;
    QString m_placeholder; ///< shown while nobody is speaking
    bool m_isRestored = false;
};
