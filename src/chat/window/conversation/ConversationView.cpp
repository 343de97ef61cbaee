/*
 * Shows messages in a scrolling column that ends with a stretch, and creates their views from the
 * newest backwards. setMessages() fills the viewport and leaves the rest in `m_earlierMessages`; a
 * timer adds one more view whenever the top comes near. Scroll bar signals drive the position: a
 * new value is remembered, and a new range restores what was remembered. A streamed answer goes
 * through beginAnswer(), appendToAnswer() and endAnswer(), and an addMessage() right after that
 * puts the finished answer in the same place.
 */
#include "chat/window/conversation/ConversationView.h"

#include "chat/window/conversation/AnswerView.h"
#include "chat/window/conversation/FlowingWidget.h"
#include "chat/window/conversation/QuestionView.h"
#include "chat/window/conversation/StreamingAnswer.h"

#include <QCoreApplication>
#include <QScrollBar>

namespace {

constexpr int margin = Theme::step * 6;

// The result is relative to the content, so it doesn't change when the user scrolls, and it can be
// compared with scroll bar values.
int topOf(const QWidget* view, const QWidget* content)
{
    return view->mapTo(content, QPoint()).y();
}

/// The status of an action stays below its question until the result arrives, even if the user asks something else.
bool replacesStatus(const ChatMessage& message)
{
    return message.role == ChatMessage::Role::outcome || message.isStatus;
}

/// Includes text views while a screen reader is running, because they can have the focus then.
bool isTabStop(const QWidget* widget)
{
    return widget->focusPolicy() != Qt::NoFocus;
}

QList<QWidget*> tabStops(const QWidget* view)
{
    QList<QWidget*> stops = view->findChildren<QWidget*>();
    stops.removeIf(std::not_fn(isTabStop));
    return stops;
}

/// Corrects the order for screen readers and the Tab key, which depends on when a view was created.
void placeBefore(QWidget* next, QWidget* view)
{
    // Works on siblings only, so `view` must already be in the same parent as `next`.
    view->stackUnder(next);
    QWidget* previous = tabStops(next).value(0);
    if (!previous)
        return;
    // Finds the stop that precedes `next`. The focus chain is a ring, so the search ends at the
    // first stop of `next` at the latest.
    do
        previous = previous->previousInFocusChain();
    while (!isTabStop(previous));
    // Links the stops one after another: with P before `next` and stops A and B in `view`, the
    // order becomes P, A, B, then `next`.
    for (QWidget* stop : tabStops(view))
        QWidget::setTabOrder(std::exchange(previous, stop), stop);
}

} // namespace

ConversationView::ConversationView()
{
    auto* column = new FlowingWidget;
    column->setMaximumWidth(readableWidth);
    m_column = new QVBoxLayout(column);
    m_column->setSpacing(margin);
    m_column->addStretch();

    auto* content = new FlowingWidget;
    auto* layout = new QHBoxLayout(content);
    layout->setContentsMargins(margin, margin, margin, margin);
    layout->addStretch(1);
    // The large factor gives the column nearly all of the width until it reaches its maximum. The
    // stretches then share the rest, which centers it.
    layout->addWidget(column, 1000);
    layout->addStretch(1);

    setWidget(content);
    reserveScrollBar();
    setFocusPolicy(Qt::NoFocus);
    // If the background is opaque, Qt can move the content when scrolling, instead of drawing it again.
    content->setBackgroundRole(QPalette::Base);

    connect(&m_delayTimer, &QTimer::timeout, this, &ConversationView::showPreviousMessage);
    connect(verticalScrollBar(), &QScrollBar::valueChanged, this, &ConversationView::rememberScrollPosition);
    connect(verticalScrollBar(), &QScrollBar::rangeChanged, this, &ConversationView::keepScrollPosition);
}

void ConversationView::setMessages(const QList<ChatMessage>& messages)
{
    // Deleting a widget also removes its item from the layout, so the count goes down and the loop
    // ends.
    while (m_column->count() > 1) // the last item is the stretch
        delete m_column->itemAt(0)->widget();
    m_delayTimer.stop();
    m_earlierMessages = messages;
    // Going backwards keeps the remaining indexes valid after a removal. Of two statuses in a row,
    // the first goes and the second stays, unless an outcome follows later.
    for (qsizetype i = m_earlierMessages.size() - 1; i >= 0; --i) {
        if (m_earlierMessages[i].isStatus &&
            std::any_of(m_earlierMessages.begin() + i + 1, m_earlierMessages.end(), replacesStatus))
            m_earlierMessages.removeAt(i);
    }
    // Set before any view is created, so that the growing range keeps the newest message in sight.
    m_isAtEnd = true;
    // With a viewport of 600 and heights of 250, 200 and 300 from the end, three views are
    // created, because 450 isn't enough yet. Spacing isn't counted.
    for (int height = 0; height < viewport()->height() && !m_earlierMessages.isEmpty();)
        height += showPreviousMessage();
    if (!messages.isEmpty() && messages.last().role == ChatMessage::Role::outcome)
        scrollToQuestionOf(m_column->itemAt(m_column->count() - 2)->widget()->height());
}

void ConversationView::addMessage(const ChatMessage& message)
{
    const bool isAnswer = message.role != ChatMessage::Role::user;
    // Must happen before the index is determined, because removing the view shifts the items after
    // it.
    if (replacesStatus(message))
        delete m_statusView;
    // The streamed view still exists if endAnswer() was called just before. Its position has to be
    // read before it is deleted, and the finished answer then takes that index.
    const bool hasGrown = isAnswer && m_endedAnswer;
    const int index = hasGrown ? m_column->indexOf(m_endedAnswer) : m_column->count() - 1;
    if (hasGrown)
        delete m_endedAnswer;
    const int height = insert(index, viewOf(message));
    // An answer that grew in front of the user doesn't scroll back to its question, and neither
    // does one that arrives while the user is reading further up.
    if (isAnswer && !hasGrown && m_isAtEnd)
        scrollToQuestionOf(height);
}

void ConversationView::removeLastQuestion()
{
    delete m_endedAnswer;
    delete lastQuestion();
}

bool ConversationView::isEmpty() const
{
    return m_column->count() == 1; // only the stretch is left
}

void ConversationView::showUnreadFiles(const QStringList& files)
{
    if (QuestionView* const question = lastQuestion())
        question->showUnreadFiles(files);
}

void ConversationView::beginAnswer(bool mayPropose)
{
    delete m_streamingAnswer;
    m_streamingAnswer = new StreamingAnswer(mayPropose);
    insert(m_column->count() - 1, m_streamingAnswer);
}

void ConversationView::appendToAnswer(const QString& piece)
{
    if (m_streamingAnswer)
        m_streamingAnswer->append(piece);
}

void ConversationView::endAnswer()
{
    // Deletion waits for the event loop, which gives addMessage() the chance to take over the
    // place. If no message follows, the view disappears and the pointer becomes null by itself.
    m_endedAnswer = std::exchange(m_streamingAnswer, nullptr);
    if (m_endedAnswer)
        m_endedAnswer->deleteLater();
}

void ConversationView::updateTimes()
{
    for (auto* answer : findChildren<AnswerView*>())
        answer->updateTime();
}

void ConversationView::scrollToEnd()
{
    m_isAtEnd = true;
    keepScrollPosition();
}

void ConversationView::scrollToQuestionOf(int answerHeight)
{
    if (answerHeight <= viewport()->height())
        return;
    // The question may not have a view yet, so earlier ones are created until it turns up or no
    // messages are left.
    while (!lastQuestion() && !m_earlierMessages.isEmpty())
        showPreviousMessage();
    QWidget* const question = lastQuestion();
    if (!question)
        return;
    m_isAtEnd = false;
    m_topView = question;
    // The negative offset leaves a margin above the question: if it starts at 1000 and the margin
    // is 24, the scroll bar goes to 976.
    m_topOffset = -margin;
    keepScrollPosition();
}

QuestionView* ConversationView::lastQuestion() const
{
    for (int i = m_column->count() - 2; i >= 0; --i) {
        if (auto* question = qobject_cast<QuestionView*>(m_column->itemAt(i)->widget()))
            return question;
    }
    return nullptr;
}

QWidget* ConversationView::viewOf(const ChatMessage& message)
{
    if (message.role == ChatMessage::Role::user) {
        auto* question = new QuestionView(message);
        // Captures a copy of the message, because the original may be a temporary taken from
        // `m_earlierMessages`.
        connect(question, &QuestionView::retryRequested, this, [this, message] { Q_EMIT retryRequested(message); });
        return question;
    }
    auto* answer = new AnswerView(message);
    if (message.isStatus)
        m_statusView = answer;
    connect(answer, &AnswerView::setupRequested, this, &ConversationView::setupRequested);
    return answer;
}

int ConversationView::insert(int index, QWidget* view)
{
    // Otherwise, a long text would first be laid out for a new widget's default width, which takes most of the time.
    const int width = m_column->parentWidget()->width();
    view->resize(width, view->heightForWidth(width));
    m_column->insertWidget(index, view);
    // There is always an item after the new one, as the stretch stays last. The stretch has no
    // widget, so a view added at the end needs no reordering.
    if (QWidget* const next = m_column->itemAt(index + 1)->widget())
        placeBefore(next, view);
    return view->height();
}

int ConversationView::showPreviousMessage()
{
    QWidget* const view = viewOf(m_earlierMessages.takeLast());
    if (m_earlierMessages.isEmpty())
        m_delayTimer.stop(); // creating an earlier view may have started it
    const int height = insert(0, view);
    // Do everything at once. Otherwise, the content below would visibly jump.
    view->show();
    // Laying out now changes the scroll range, and keepScrollPosition() can then correct the
    // position before anything is drawn.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::LayoutRequest);
    return height;
}

void ConversationView::rememberScrollPosition()
{
    const int top = verticalScrollBar()->value();
    m_isAtEnd = top == verticalScrollBar()->maximum();
    // Looks for the first view that reaches below the top edge. With views at 0 and 340, the first
    // 300 high, a top of 350 skips the first and stores the second with an offset of 10.
    for (int i = 0; i < m_column->count() - 1; ++i) {
        QWidget* const view = m_column->itemAt(i)->widget();
        if (view->isHidden()) // the view has just been created, and doesn't have a position yet
            continue;
        m_topView = view;
        m_topOffset = top - topOf(view, widget());
        if (m_topOffset < view->height())
            break;
    }
    // Loading starts while there is still less than one viewport height above, before the user
    // reaches the top.
    if (!m_earlierMessages.isEmpty() && top < viewport()->height())
        m_delayTimer.start(0);
}

void ConversationView::keepScrollPosition()
{
    QScrollBar* const bar = verticalScrollBar();
    if (m_isAtEnd)
        bar->setValue(bar->maximum());
    else if (m_topView)
        bar->setValue(topOf(m_topView, widget()) + m_topOffset);
    // Checked here as well, because a scroll bar whose value stays the same doesn't emit
    // `valueChanged`.
    if (!m_earlierMessages.isEmpty() && bar->value() < viewport()->height())
        m_delayTimer.start(0);
}
