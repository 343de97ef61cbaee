#pragma once

#include "chat/ChatController.h"

#include <QWidget>

class ChatHistorySidebarView;
class Composer;
class ConversationView;
class QSplitter;
class QStackedWidget;

/// The chat window: the stored conversations beside the open one. It shows what the controller and the store have, and
/// tells them what the user wants.
class ChatWindowController : public QWidget
{
    Q_OBJECT

public:
    ChatWindowController(ChatController& chat, ChatHistoryStore& history);

    /// Brings the window to the front, with the keyboard where questions are written.
    void present();

protected:
    void moveEvent(QMoveEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    QWidget* conversationSide();
    void listen();
    void restorePlace();
    void savePlace();

    void showConversation();
    void showMessage(const ChatMessage& message);
    void showBusy();
    void showHistory();
    void showTitle();

    ChatController& m_chat;
    ChatHistoryStore& m_history;
    QSplitter* m_split;
    ChatHistorySidebarView* m_sidebar;
    QStackedWidget* m_pages;
    ConversationView* m_conversation;
    Composer* m_composer;
};
