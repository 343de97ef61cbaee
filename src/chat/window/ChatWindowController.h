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

    void showConversation();
    void showMessages();
    void showMessage(const ChatMessage& message);
    void restoreQuestion(const ChatMessage& question);
    void showDraft();
    void showBusy();
    void showHistory();
    /// Restores what the user was typing when Quorin quit. If that chat wasn't stored, the text appears in the next new
    /// chat.
    void recoverDrafts();
    void showTitle();

    ChatController& m_chat;
    ChatHistoryStore& m_history;
    QSplitter* m_split;
    ChatHistorySidebarView* m_sidebar;
    QStackedWidget* m_pages;
    ConversationView* m_conversation;
    Composer* m_composer;
    bool m_hasRecoveredDrafts = false;
};
