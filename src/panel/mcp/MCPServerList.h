#pragma once

#include <QUuid>
#include <QWidget>

class MCPServerRow;
class SettingsCard;

/// The servers that are set up, a row each. It follows their state in place, and makes new rows only when one comes or
/// goes.
class MCPServerList : public QWidget
{
public:
    MCPServerList();

private:
    void refresh();

    SettingsCard* m_card;
    QWidget* m_empty;
    QList<QUuid> m_ids;
    QList<MCPServerRow*> m_rows;
};
