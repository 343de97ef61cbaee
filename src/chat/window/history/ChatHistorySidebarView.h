#pragma once

#include "base/Task.h"
#include "chat/ChatConversation.h"
#include "ui/DynamicBackgroundView.h"

class ChatHistoryModel;
class HoverButton;
class QListView;
class SearchField;

/// The stored conversations, to search, open and delete, and the way to a new one. It changes nothing by itself: it
/// shows what it is given and says what the user wants.
class ChatHistorySidebarView : public DynamicBackgroundView
{
    Q_OBJECT

public:
    explicit ChatHistorySidebarView(QWidget* parent = nullptr);

    void setConversations(const QList<ChatConversation>& conversations);
    /// Marks the conversation that is open; without one, a new chat is.
    void setOpenConversation(const QUuid& id);

Q_SIGNALS:
    void newChatWanted();
    void chatChosen(const QUuid& id);
    /// The user has confirmed it.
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
