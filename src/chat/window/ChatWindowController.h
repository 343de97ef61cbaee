#pragma once

#include "chat/ChatController.h"
#include "ui/windows/WindowController.h"

class ChatHistorySidebarView;
class Composer;
class ConversationView;
class QSplitter;
class QStackedWidget;

/// The chat window: the stored conversations, and next to them the current one. It shows the data from the controller
/// and the store, and passes the user's actions on to them.
class ChatWindowController : public WindowController
{
    Q_OBJECT

public:
    static ChatWindowController& shared();

    ChatWindowController(ChatController& chat, ChatHistoryStore& history);

protected:
    void closeEvent(QCloseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void updateTimes(bool isNewDay) override;

private:
    QWidget* newConversationPane();
    void connectSignals();
    void restoreSidebarWidth();

    void showMessages();
    void showMessage(const ChatMessage& message);
    void restoreQuestion(const ChatMessage& question);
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
