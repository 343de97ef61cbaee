#pragma once

#include "mcp/MCPServerConfig.h"

#include <QWidget>

class IconButton;
class Label;
class StatusLabel;
class Switch;
class SymbolView;

/// A server's name, its status and the reason for it, its switch, and a menu to edit or delete it. Right-clicking the
/// row opens the menu, too.
class MCPServerRow : public QWidget
{
public:
    MCPServerRow();

    /// Shows the configuration, and the server's current status.
    void setServer(const MCPServerConfig& config);

protected:
    void contextMenuEvent(QContextMenuEvent* event) override;

private:
    void showStatus();
    void openMenu(const QPoint& position);

    MCPServerConfig m_config;
    SymbolView* m_symbol;
    Label* m_title;
    Label* m_reason;
    SymbolView* m_lock;
    StatusLabel* m_status;
    Switch* m_switch;
    IconButton* m_moreButton;
};
