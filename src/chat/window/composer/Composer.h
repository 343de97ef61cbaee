#pragma once

#include "chat/ChatAttachment.h"
#include "ui/DynamicBackgroundView.h"

#include <QHash>
#include <QUuid>

class Button;
class ChatInputView;
class PendingAttachments;
class Spinner;
class VoiceInputButton;

/// Where a question is written or spoken and gets its files, and the model that will answer is chosen.
class Composer : public DynamicBackgroundView
{
    Q_OBJECT

public:
    explicit Composer(QWidget* parent = nullptr);

    /// While an answer is on its way, the next question can be written, but not sent.
    void setAnswering(bool isAnswering);
    void setPlaceholder(const QString& text);
    void attach(const QStringList& paths);
    /// Puts back a question that wasn't sent, unless another one has been begun.
    void putBack(const QString& question, const QList<ChatAttachment>& attachments);
    /// Brings back what was being written in this conversation, and keeps what is being written in the one before. The
    /// new chat has a null id.
    void openDraft(const QUuid& conversation);
    bool hasText() const;
    void removeAttachments();

Q_SIGNALS:
    void questionAsked(const QString& question, const QList<ChatAttachment>& attachments);
    /// The user wants no more of the answer.
    void endWanted();

private:
    void chooseFiles();
    void send();
    void showState();

    PendingAttachments* m_attachments;
    ChatInputView* m_input;
    VoiceInputButton* m_voice;
    Button* m_send;
    Button* m_stop;
    Spinner* m_spinner;
    bool m_isAnswering = false;
    QString m_placeholder; ///< while nobody speaks
    QUuid m_conversation;
    QHash<QUuid, QString> m_drafts; ///< of the other conversations
};
