/*
 * Connects the chat with the sidebar, the pages and the composer. Changes in the chat arrive as
 * signals and are displayed here, while most of what the user does is passed on to the chat, whose
 * signals then update the window. showMessages() displays the whole conversation again,
 * showMessage() adds a single message, and the text of an answer is appended as it arrives. The
 * constructor builds the widgets, connects them, and then displays the present state once, because
 * earlier signals were missed.
 */
#include "chat/window/ChatWindowController.h"

#include "ai/CurrentAIService.h"
#include "chat/ChatActions.h"
#include "chat/ChatPrompt.h"
#include "chat/window/ChatDropTargetView.h"
#include "chat/window/composer/Composer.h"
#include "chat/window/composer/ModelPicker.h"
#include "chat/window/conversation/ChatWelcomeView.h"
#include "chat/window/conversation/ConversationView.h"
#include "chat/window/conversation/FlowingWidget.h"
#include "chat/window/history/ChatHistorySidebarView.h"
#include "config/Settings.h"
#include "ui/labels/StoreNotice.h"

#include <algorithm>
#include <QKeyEvent>
#include <QScrollBar>
#include <QSplitter>
#include <QStackedWidget>
#include <QStyle>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

namespace {

constexpr int margin = Theme::step * 6;
constexpr int minSidebarWidth = 160;
constexpr int maxSidebarWidth = 350;
constexpr int defaultSidebarWidth = 240;

const QString sidebarKey = u"chatSidebarWidth"_s;

} // namespace

ChatWindowController& ChatWindowController::shared()
{
    // The window is created on first use and never deleted, so it isn't destroyed after the
    // application object when the program ends.
    static auto* const instance = new ChatWindowController(ChatController::shared(), ChatHistoryStore::shared());
    return *instance;
}

ChatWindowController::ChatWindowController(ChatController& chat, ChatHistoryStore& history)
    : WindowController(u"chat"_s, {1000, 680}), m_chat(chat), m_history(history), m_split(new QSplitter),
      m_sidebar(new ChatHistorySidebarView), m_pages(new QStackedWidget), m_conversation(new ConversationView),
      m_composer(new Composer)
{
    setMinimumSize(750, 400);
    m_sidebar->setMinimumWidth(minSidebarWidth);
    m_sidebar->setMaximumWidth(maxSidebarWidth);
    m_split->addWidget(m_sidebar);
    m_split->addWidget(newConversationPane());
    m_split->setChildrenCollapsible(false);
    // Only the conversation has a stretch factor, so it takes the extra space when the window
    // grows, and the sidebar keeps its width.
    m_split->setStretchFactor(1, 1);
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(m_split);
    setQuestionField(m_composer);

    restoreSidebarWidth();
    connectSignals();
    showHistory();
    showMessages();
    showTitle();
}

void ChatWindowController::closeEvent(QCloseEvent* event)
{
    m_chat.leave();
    m_sidebar->endSearch();
    WindowController::closeEvent(event);
}

void ChatWindowController::keyPressEvent(QKeyEvent* event)
{
    // Qt passes on keys that the focused widget doesn't use. This way, the user can scroll the
    // conversation while the cursor stays in the question field.
    if (event->key() == Qt::Key_PageUp)
        m_conversation->verticalScrollBar()->triggerAction(QScrollBar::SliderPageStepSub);
    else if (event->key() == Qt::Key_PageDown)
        m_conversation->verticalScrollBar()->triggerAction(QScrollBar::SliderPageStepAdd);
    else
        WindowController::keyPressEvent(event);
}

void ChatWindowController::updateTimes(bool isNewDay)
{
    if (isNewDay) {
        showHistory();
        m_conversation->updateTimes();
    }
    m_sidebar->update();
}

QWidget* ChatWindowController::newConversationPane()
{
    auto* side = new ChatDropTargetView;
    connect(side, &ChatDropTargetView::filesDropped, m_composer, &Composer::attach);
    // The order matters: other methods select these pages by index, 0 for the welcome page and 1
    // for the conversation.
    m_pages->addWidget(new ChatWelcomeView);
    m_pages->addWidget(m_conversation);

    // Align the rest of the column with the conversation, whose scroll bar takes up space on one side.
    const int scrollBar = style()->pixelMetric(QStyle::PM_ScrollBarExtent);
    auto* notice = new StoreNotice(m_history);
    notice->setMaximumWidth(readableWidth);
    auto* column = new QVBoxLayout;
    column->setSpacing(Theme::step * 2);
    column->addWidget(notice);
    column->addWidget(m_composer);
    auto* composer = new QHBoxLayout;
    composer->setContentsMargins(margin, Theme::step * 2, margin + scrollBar, margin);
    composer->addStretch(1);
    // The column gets nearly all the space: of 1002 pixels, 1000, with 1 on either side. Once its
    // widgets reach `readableWidth`, the two stretches share the rest equally, which keeps the
    // column centered.
    composer->addLayout(column, 1000);
    composer->addStretch(1);
    m_composer->setMaximumWidth(readableWidth);

    auto* layout = new QVBoxLayout(side);
    layout->setSpacing(0);
    layout->addWidget(m_pages, 1);
    layout->addLayout(composer);
    return side;
}

void ChatWindowController::connectSignals()
{
    connect(&m_chat, &ChatController::conversationChanged, this, &ChatWindowController::showMessages);
    connect(&m_chat, &ChatController::conversationReplaced, this, &ChatWindowController::showMessages);
    connect(&m_chat, &ChatController::messageAdded, this, &ChatWindowController::showMessage);
    connect(&m_chat, &ChatController::answerExtended, m_conversation, &ConversationView::appendToAnswer);
    connect(&m_chat, &ChatController::filesOmitted, m_conversation, &ConversationView::showUnreadFiles);
    connect(&m_chat, &ChatController::questionWithdrawn, this, &ChatWindowController::restoreQuestion);
    connect(&m_chat, &ChatController::busyChanged, this, &ChatWindowController::showBusy);
    connect(&m_history, &SealedTable::changed, this, &ChatWindowController::showHistory);
    connect(&m_chat.savedChats(), &SavedChats::changed, this, &ChatWindowController::showHistory);
    connect(&CurrentAIService::shared(), &CurrentAIService::changed, this, &ChatWindowController::showTitle);

    connect(m_sidebar, &ChatHistorySidebarView::newChatRequested, &m_chat, &ChatController::showNewChat);
    connect(m_sidebar, &ChatHistorySidebarView::chatChosen, &m_chat, &ChatController::loadConversation);
    connect(m_sidebar, &ChatHistorySidebarView::deletionRequested, &m_chat, &ChatController::deleteConversation);
    connect(m_composer, &Composer::questionAsked, &m_chat,
            [this](const QString& question, const QList<ChatAttachment>& files) {
                m_chat.handleFollowUp(question, files);
            });
    connect(m_composer, &Composer::endRequested, &m_chat, &ChatController::endAnswer);
    connect(m_conversation, &ConversationView::retryRequested, &m_chat, &ChatController::askAgain);
    connect(m_conversation, &ConversationView::setupRequested, &m_chat, &ChatController::setupRequested);
    // The sidebar is the first pane, so the position of the handle is its width. setSizes()
    // doesn't emit this signal, so restoring the width doesn't store it again.
    connect(m_split, &QSplitter::splitterMoved, this,
            [](int width) { Settings::shared().file().setValue(sidebarKey, width); });
}

// Displays the chat's present state regardless of what was shown before, so it serves for the
// first display as well as for any change to the conversation.
void ChatWindowController::showMessages()
{
    const ChatConversation& conversation = m_chat.conversation();
    const bool isNew = conversation.messages.isEmpty();
    m_sidebar->setOpenConversation(isNew ? QUuid() : conversation.id);
    m_pages->setCurrentIndex(isNew ? 0 : 1);
    m_composer->setPlaceholder(isNew ? qtTrId("chat.askQuestion") : qtTrId("chat.askFollowUp"));
    m_conversation->setMessages(conversation.messages);
    // This has to follow setMessages(): if an answer is still being written, it is begun again
    // below the messages, with the text received so far.
    showBusy();
    m_composer->setFocus();
}

// Leaves the earlier messages alone. The message may be the first one, so the page, the
// placeholder and the sidebar's open conversation are set here too.
void ChatWindowController::showMessage(const ChatMessage& message)
{
    m_sidebar->setOpenConversation(m_chat.conversation().id);
    m_pages->setCurrentIndex(1);
    m_composer->setPlaceholder(qtTrId("chat.askFollowUp"));
    m_conversation->addMessage(message);
    if (message.role == ChatMessage::Role::user)
        m_conversation->scrollToEnd();
}

void ChatWindowController::restoreQuestion(const ChatMessage& question)
{
    // Keep everything else: the result of an action isn't available anywhere else.
    m_conversation->removeLastQuestion();
    // If nothing else was displayed, start again from the chat's state, which leads back to the
    // welcome page if the chat has no messages either.
    if (m_conversation->isEmpty())
        showMessages();
    // The stored message is parsed first, so that only its text part returns to the field, along
    // with the files.
    m_composer->putBack(ChatPrompt::parseStoredUserMessage(question.content).text, question.attachments);
}

// Runs when the busy state changes and also at the end of showMessages(), so it may be called
// repeatedly in the same state.
void ChatWindowController::showBusy()
{
    m_composer->setAnswering(m_chat.isBusy());
    if (!m_chat.isBusy())
        return m_conversation->endAnswer();
    m_conversation->beginAnswer(ChatActions::areOffered(m_chat.conversation()));
    // `answerExtended` only delivers what comes next, so the part that has already arrived is
    // added here. Without it, a conversation displayed again in the middle of an answer would lose
    // the beginning.
    m_conversation->appendToAnswer(m_chat.pendingAnswer());
}

void ChatWindowController::showHistory()
{
    m_sidebar->setConversations(m_chat.savedChats().list());
}

void ChatWindowController::showTitle()
{
    setWindowTitle(qtTrId("chat.windowTitle") + u" (%1)"_s.arg(ModelPicker::nextModelName()));
}

void ChatWindowController::restoreSidebarWidth()
{
    // A width of 0 or less counts as not stored and gives the default of 240. Others are brought
    // into the sidebar's limits: 500 becomes 350, and 90 becomes 160.
    const int storedWidth = Settings::shared().file().value<int>(sidebarKey);
    const int sidebarWidth =
        std::clamp(storedWidth > 0 ? storedWidth : defaultSidebarWidth, minSidebarWidth, maxSidebarWidth);
    // In a window 1000 pixels wide, a sidebar of 240 leaves 760. The handle's width isn't
    // subtracted, since QSplitter adjusts the sizes to the space it has.
    m_split->setSizes({sidebarWidth, width() - sidebarWidth});
}
