#pragma once

#include "chat/ChatMessage.h"
#include "ui/layout/ScrollView.h"

#include <QPointer>
#include <QTimer>

class AnswerView;
class GrowingAnswer;
class QuestionView;
class QVBoxLayout;

/// The messages of one conversation, the newest at the end. Views of earlier ones are made when the user comes near
/// them, so that the longest conversation opens at once.
class ConversationView : public ScrollView
{
    Q_OBJECT

public:
    explicit ConversationView(QWidget* parent = nullptr);

    void setMessages(const QList<ChatMessage>& messages);
    void addMessage(const ChatMessage& message);
    /// Together with the room of its answer.
    void removeLastQuestion();
    bool isEmpty() const;

    /// Below the last question.
    void tellOfUnreadFiles(const QStringList& files);

    /// Makes room for an answer on its way, in place of one that is begun anew.
    void beginAnswer(bool mayPropose);
    void growAnswer(const QString& piece);
    /// The next message, if one follows at once, takes that room as soon as it is laid out.
    void endAnswer();

    void scrollToEnd();

Q_SIGNALS:
    void retryWanted(const ChatMessage& question);

private:
    QWidget* viewOf(const ChatMessage& message);
    int columnWidth() const;
    /// Both return the height of the new view.
    int insert(int place, QWidget* view);
    int showOneEarlier();
    void finishAnswer();
    QuestionView* lastQuestion() const;
    /// For the last answer, if it came whole and doesn't fit: a list of mails begins with the newest.
    void beginAtQuestionOf(int answerHeight);
    void rememberPlace();
    void keepPlace();

    QVBoxLayout* m_column;
    QPointer<GrowingAnswer> m_growing;
    QPointer<GrowingAnswer> m_ended;  ///< stays in sight until its successor is laid out
    QPointer<AnswerView> m_successor; ///< hidden until then
    QPointer<AnswerView> m_status;    ///< says what is being done, until something follows
    QTimer m_finish;                  ///< lays out its next part
    QList<ChatMessage> m_earlier;     ///< those without a view yet
    QTimer m_soon;                    ///< makes the next of them

    // Where the user reads. It stays in sight whatever grows above or below it.
    bool m_isAtEnd = true;
    QPointer<QWidget> m_topView;
    int m_topOffset = 0;
};
