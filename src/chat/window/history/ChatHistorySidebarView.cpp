/*
 * Builds the sidebar and turns clicks and keys into signals. The conversations and the ID of the
 * open one are handed in from outside, and whatever changes the rows ends in `updateForRows`,
 * which also restores the highlight. Presses on a trash icon and the Delete key are caught in
 * `eventFilter` before the list handles them. They lead to a question, and only a confirmed one
 * leads to `deletionRequested`.
 */
#include "chat/window/history/ChatHistorySidebarView.h"

#include "chat/window/history/ChatHistoryModel.h"
#include "chat/window/history/ChatHistoryRow.h"
#include "ui/controls/HoverButton.h"
#include "ui/controls/SearchField.h"
#include "ui/labels/CenteredLabel.h"
#include "ui/Symbol.h"
#include "ui/windows/Alert.h"

#include <QKeyEvent>
#include <QListView>
#include <QVBoxLayout>

namespace {
constexpr int margin = Theme::step * 3;
} // namespace

ChatHistorySidebarView::ChatHistorySidebarView()
    : DynamicBackgroundView(Theme::Color::sidebarBackground, 0), m_newChat(new HoverButton(qtTrId("chat.newChat"))),
      m_search(new SearchField(qtTrId("chat.search"))),
      m_noMatch(new CenteredLabel(qtTrId("chat.noMatch"), Theme::Text::caption)), m_list(new QListView),
      m_model(new ChatHistoryModel(this))
{
    setHasBorder(false);
    m_newChat->setIcon(icon(Symbol::newChat));
    m_newChat->contentAlignment = Qt::AlignLeft;
    m_newChat->hoverBackgroundColor = Theme::Color::pressedTint;
    m_newChat->hoverTextColor = Theme::Color::text;
    connect(m_newChat, &QPushButton::clicked, this, &ChatHistorySidebarView::newChatRequested);

    m_list->setModel(m_model);
    m_list->setItemDelegate(new ChatHistoryRow(this));
    m_list->setAccessibleName(qtTrId("chat.history"));
    m_list->setFrameShape(QFrame::NoFrame);
    m_list->viewport()->setAutoFillBackground(false);
    // Two filters are needed: mouse events go to the viewport, but key presses go to the list
    // itself.
    m_list->viewport()->installEventFilter(this);
    m_list->installEventFilter(this);
    // Without this, the list would get mouse moves only while a button is pressed, but the rows
    // change under the pointer.
    m_list->setMouseTracking(true);
    m_list->setVerticalScrollMode(QAbstractItemView::ScrollPerPixel);
    m_list->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    // Choosing the conversation that is already open does nothing. `m_openConversation` isn't set
    // here, but only when the owner calls `setOpenConversation`.
    const auto choose = [this](const QModelIndex& index) {
        if (const QUuid id = index.data(ChatHistoryModel::idRole).toUuid(); id != m_openConversation)
            Q_EMIT chatChosen(id);
    };
    connect(m_list, &QListView::clicked, this, choose);
    connect(m_list, &QListView::activated, this, choose);
    connect(m_search, &QLineEdit::textChanged, this, [this](const QString& text) {
        m_model->setQuery(text);
        updateForRows();
    });

    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(margin, margin, margin, 0);
    layout->addWidget(m_newChat);
    layout->addWidget(m_search);
    layout->addWidget(m_noMatch);
    layout->addWidget(m_list, 1);
    m_noMatch->hide();
    // The open ID is still null, so this marks the button for a new chat from the start.
    highlightOpenConversation();
}

void ChatHistorySidebarView::setConversations(const QList<ChatConversation>& conversations)
{
    m_model->setConversations(conversations);
    updateForRows();
}

// Has to run after each change to the rows, because the open conversation may have moved, vanished
// or come back. The label needs a search text that isn't blank, so an empty history alone doesn't
// show it.
void ChatHistorySidebarView::updateForRows()
{
    m_noMatch->setVisible(!m_search->text().trimmed().isEmpty() && m_model->rowCount() == 0);
    highlightOpenConversation();
}

// The ID is kept even if a search hides its row, so the highlight can return once the row does.
void ChatHistorySidebarView::setOpenConversation(const QUuid& id)
{
    m_openConversation = id;
    highlightOpenConversation();
}

void ChatHistorySidebarView::endSearch()
{
    // Emits `textChanged` if there was a text, and that resets the model's query and the
    // highlight.
    m_search->clear();
}

void ChatHistorySidebarView::highlightOpenConversation()
{
    // For a new chat or a hidden conversation, the index is invalid and no row stays current.
    // Setting the current row emits neither `clicked` nor `activated`, so this can't choose a
    // chat.
    m_list->setCurrentIndex(m_model->indexOf(m_openConversation));
    m_newChat->normalBackgroundColor = m_openConversation.isNull() ? Theme::Color::pressedTint : Theme::Color::none;
    m_newChat->update();
}

bool ChatHistorySidebarView::eventFilter(QObject* object, QEvent* event)
{
    if (object == m_list->viewport() && event->type() == QEvent::MouseButtonPress) {
        const QPoint position = static_cast<QMouseEvent*>(event)->position().toPoint();
        const QModelIndex index = m_list->indexAt(position);
        // Below the last row, the index is invalid and has no flags, so the press goes on to the
        // list.
        if (index.flags() & Qt::ItemIsEnabled &&
            ChatHistoryRow::deleteIconRect(m_list->visualRect(index), layoutDirection()).contains(position)) {
            start(askToDelete(index.data(ChatHistoryModel::idRole).toUuid()), "deleting a chat");
            // The list doesn't get this press, so the row doesn't become the current one.
            return true;
        }
    }
    // The arrow keys move the current row without opening it, so this can be another conversation
    // than the open one.
    if (object == m_list && event->type() == QEvent::KeyPress && m_list->currentIndex().isValid() &&
        static_cast<QKeyEvent*>(event)->matches(QKeySequence::Delete)) {
        start(askToDelete(m_list->currentIndex().data(ChatHistoryModel::idRole).toUuid()), "deleting a chat");
        return true;
    }
    return DynamicBackgroundView::eventFilter(object, event);
}

// Takes the ID by value: the callers pass a temporary, which is gone by the time the user answers.
Task<> ChatHistorySidebarView::askToDelete(QUuid id)
{
    // The view can be destroyed while the question is open, so `self` has to be checked before any
    // member is used again.
    const QPointer<ChatHistorySidebarView> self(this);
    const std::optional<AlertAnswer> answer = co_await ask({.title = qtTrId("chat.deleteChatTitle"),
                                                            .message = qtTrId("chat.deleteChatMessage"),
                                                            .choices = {qtTrId("chat.delete")},
                                                            .style = Alert::Style::destructive},
                                                           this);
    if (self && answer)
        Q_EMIT deletionRequested(id);
}
