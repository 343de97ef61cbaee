#pragma once

#include "mcp/MCPServerConfig.h"

#include <QWidget>

class IconButton;
class Label;
class StatusLabel;
class Switch;
class SymbolView;

/// One server: its name, how it is and why, its switch, and a menu to change or delete it, which a right
/// click opens, too.
class MCPServerRow : public QWidget
{
public:
    MCPServerRow();

    /// Shows the configuration, and the state that its server has now.
    void setServer(const MCPServerConfig& config);

protected:
    void contextMenuEvent(QContextMenuEvent* event) override;

private:
    void showStatus();
    void openMenu(const QPoint& place);

    MCPServerConfig m_config;
    SymbolView* m_symbol;
    Label* m_title;
    Label* m_reason;
    SymbolView* m_lock;
    StatusLabel* m_status;
    Switch* m_switch;
    IconButton* m_more;
};
