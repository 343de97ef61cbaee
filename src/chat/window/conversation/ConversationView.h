#pragma once

#include "base/Task.h"
#include "chat/ChatMessage.h"
#include "ui/layout/ScrollView.h"

#include <QPointer>

class AnswerView;
class StreamingAnswer;
class QuestionView;
class QVBoxLayout;

/// The messages of a conversation, newest at the end. Views of earlier messages are only created when the user scrolls
/// near them, so that even the longest conversation opens immediately.
class ConversationView : public ScrollView
{
    Q_OBJECT

public:
    ConversationView();

    void setMessages(const QList<ChatMessage>& messages);
    void addMessage(const ChatMessage& message);
    /// Removes the last question, and the space for its answer.
    void removeLastQuestion();
    bool isEmpty() const;

    /// Adds a note below the last question.
    void showUnreadFiles(const QStringList& files);

    /// Makes room for an answer. If an answer starts over, it replaces the previous one.
    void beginAnswer(bool mayPropose);
    void appendToAnswer(const QString& piece);
    /// An answer that follows immediately takes the place of the text so far.
    void endAnswer();

    void scrollToEnd();
    /// A new day has begun, so the times of earlier answers need a date.
    void updateTimes();

Q_SIGNALS:
    void retryRequested(const ChatMessage& question);
    /// See `AnswerView`.
    void setupRequested(const QString& request);

private:
    QWidget* viewOf(const ChatMessage& message);
    /// Returns the height of the new view.
    int insert(int index, QWidget* view);
    /// Returns the height of the new view.
    int showPreviousMessage();
    QuestionView* lastQuestion() const;
    /// If the last answer arrived all at once and doesn't fit, scrolls to its question, so that the user can read the
    /// answer from the beginning.
    void scrollToQuestionOf(int answerHeight);
    void rememberScrollPosition();
    void keepScrollPosition();

    QVBoxLayout* m_column;
    QPointer<StreamingAnswer> m_streamingAnswer;
    QPointer<StreamingAnswer> m_endedAnswer;
    QPointer<AnswerView> m_statusView;    ///< says what is being done, until the result arrives
    QList<ChatMessage> m_earlierMessages; ///< messages that don't have a view yet
    SingleShotTimer m_delayTimer;         ///< creates the next view for `m_earlierMessages`

    // The part that the user is reading. It stays in place if something above or below it grows.
    bool m_isAtEnd = true;
    QPointer<QWidget> m_topView;
    int m_topOffset = 0;
};
