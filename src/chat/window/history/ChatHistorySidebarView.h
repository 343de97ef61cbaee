#pragma once

#include "base/Task.h"
#include "chat/ChatConversation.h"
#include "ui/DynamicBackgroundView.h"

class ChatHistoryModel;
class HoverButton;
class QListView;
class SearchField;

/// The stored conversations, to search, open, and delete, and a button for a new one. It doesn't change anything
/// itself. It only shows the data, and sends signals for what the user wants.
class ChatHistorySidebarView : public DynamicBackgroundView
{
    Q_OBJECT

public:
    explicit ChatHistorySidebarView(QWidget* parent = nullptr);

    void setConversations(const QList<ChatConversation>& conversations);
    /// Highlights the conversation that is open. A null ID means a new chat.
    void setOpenConversation(const QUuid& id);

Q_SIGNALS:
    void newChatWanted();
    void chatChosen(const QUuid& id);
    /// The user has confirmed the deletion.
    void deletionWanted(const QUuid& id);

protected:
    bool eventFilter(QObject* object, QEvent* event) override;

private:
    void showOpen();
    Task<> askToDelete(QUuid id);

    HoverButton* m_newChat;
    SearchField* m_search;
    QWidget* m_noMatch;
    QListView* m_list;
    ChatHistoryModel* m_model;
    QUuid m_open;
};
