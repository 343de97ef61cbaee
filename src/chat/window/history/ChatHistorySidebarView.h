#pragma once

#include "base/Task.h"
#include "chat/ChatConversation.h"
#include "ui/DynamicBackgroundView.h"

class ChatHistoryModel;
class HoverButton;
class QListView;
class SearchField;

/// Lists the stored conversations, and lets the user search, open, and delete them, or start a new one. Doesn't change
/// any data itself: it only sends signals.
class ChatHistorySidebarView : public DynamicBackgroundView
{
    Q_OBJECT

public:
    ChatHistorySidebarView();

    void setConversations(const QList<ChatConversation>& conversations);
    /// Highlights the conversation that is open. A null ID means a new chat.
    void setOpenConversation(const QUuid& id);
    /// Shows all conversations again.
    void endSearch();

Q_SIGNALS:
    void newChatRequested();
    void chatChosen(const QUuid& id);
    /// The user has confirmed the deletion.
    void deletionRequested(const QUuid& id);

protected:
    bool eventFilter(QObject* object, QEvent* event) override;

private:
    void updateForRows();
    void highlightOpenConversation();
    Task<> askToDelete(QUuid id);

    HoverButton* m_newChat;
    SearchField* m_search;
    QWidget* m_noMatch;
    QListView* m_list;
    ChatHistoryModel* m_model;
    QUuid m_openConversation;
};
