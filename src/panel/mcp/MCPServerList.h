#pragma once

#include <QUuid>
#include <QWidget>

class MCPServerRow;
class SettingsCard;

/// A row for each configured server. The rows update in place, and are only created again when a server is added or
/// removed.
class MCPServerList : public QWidget
{
public:
    MCPServerList();

private:
    void refresh();

    SettingsCard* m_card;
    QWidget* m_noServersNote;
    QList<QUuid> m_serverIds;
    QList<MCPServerRow*> m_rows;
};
