#pragma once

#include "memory/UserMemoryStore.h"
#include "ui/windows/WindowController.h"

class Button;
class Label;
class MemoryPageBar;
class RecordTable;
class SearchField;

/// Shows what Quorin knows about the user, and lets them deactivate or delete any of it.
class UserMemoryWindowController : public WindowController
{
public:
    static UserMemoryWindowController& shared();

    explicit UserMemoryWindowController(UserMemoryStore& store);

    /// Opens the first page of all facts.
    void showWindow();

private:
    void layOut();
    void showFacts();
    void deleteFact(const QModelIndex& index);
    Task<> clearAll();

    UserMemoryStore& m_store;
    QList<UserMemoryFact> m_shownFacts;
    Label* const m_headerLabel;
    Button* const m_clearAllButton;
    SearchField* const m_searchField;
    RecordTable* const m_table;
    MemoryPageBar* const m_pageBar;
};
