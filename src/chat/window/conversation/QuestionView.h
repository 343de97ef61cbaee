#pragma once

#include "chat/ChatMessage.h"

#include <QWidget>

class DynamicBackgroundView;
class Label;
class QVBoxLayout;

/// A question from the user, on the opposite side of the conversation, with the names of its files and a button to ask
/// it again.
class QuestionView : public QWidget
{
    Q_OBJECT

public:
    explicit QuestionView(const ChatMessage& question);

    /// The model no longer reads these files from earlier questions.
    void showUnreadFiles(const QStringList& files);

Q_SIGNALS:
    void retryRequested();

private:
    /// Adds a note about something that the model doesn't see.
    Label* addNote(const QString& text);

    DynamicBackgroundView* m_bubble;
    QVBoxLayout* m_column;
    Label* m_unreadFiles = nullptr;
};
