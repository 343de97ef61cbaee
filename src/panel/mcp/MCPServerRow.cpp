/*
 * Shows one server and turns clicks into changes of the configuration store. setServer() copies
 * the configuration into m_config first, and the switch, the menu and the status all work from
 * that copy. The switch writes to the store directly, whereas editing opens a window and deleting
 * asks first. A server with the enterprise lock shows a lock, and its switch and menu are
 * unavailable.
 */
#include "panel/mcp/MCPServerRow.h"

#include "base/text/Text.h"
#include "config/Settings.h"
#include "mcp/editor/MCPServerEditorWindow.h"
#include "mcp/MCPServerConfigStore.h"
#include "mcp/MCPServerStatus.h"
#include "panel/MenuBarPopover.h"
#include "ui/controls/IconButton.h"
#include "ui/controls/Switch.h"
#include "ui/labels/Label.h"
#include "ui/labels/LongWords.h"
#include "ui/labels/StatusLabel.h"
#include "ui/labels/SymbolView.h"
#include "ui/windows/Alert.h"

#include <QContextMenuEvent>
#include <QHBoxLayout>
#include <QMenu>

using namespace Qt::StringLiterals;

namespace {
// Takes the configuration by value, because the coroutine outlives the call and the row's own copy
// may change while the question is open. Without an answer, nothing is removed.
Task<> askToDelete(MCPServerConfig config, QWidget* parent)
{
    const auto answer = co_await ask({.title = qtTrId("settings.mcp.deleteTitle").arg(config.name),
                                      .message = qtTrId("settings.mcp.deleteMessage"),
                                      .choices = {qtTrId("settings.mcp.delete")},
                                      .style = Alert::Style::destructive},
                                     parent);
    if (answer)
        MCPServerConfigStore::shared().remove(config.id);
}
} // namespace

MCPServerRow::MCPServerRow()
    : m_symbol(new SymbolView(Symbol::terminal)), m_title(new Label), m_reason(new Label({}, Theme::Text::caption)),
      m_lock(new SymbolView(Symbol::lock, Theme::step * 3, Theme::Color::warning)), m_status(new StatusLabel),
      m_switch(new Switch), m_moreButton(new IconButton(Symbol::more, qtTrId("common.moreActions")))
{
    m_title->setMinimumWidth(1); // otherwise, a name without spaces could widen the page
    m_lock->setAccessibleName(qtTrId("settings.mcp.enterprise"));
    m_lock->setToolTip(qtTrId("settings.mcp.enterprise"));
    // Relies on StatusLabel having a Label among its children, as the result is used unchecked.
    m_status->findChild<Label*>()->setWordWrap(false);

    m_reason->setMinimumWidth(1);
    auto* column = new QVBoxLayout;
    column->setSpacing(Theme::step / 2);
    column->addWidget(m_title);
    column->addWidget(m_reason);

    auto* row = new QHBoxLayout(this);
    row->setContentsMargins(Theme::step * 4, Theme::step * 2, Theme::step * 4, Theme::step * 2);
    row->setSpacing(Theme::step * 3);
    row->addWidget(m_symbol);
    row->addLayout(column, 1);
    row->addWidget(m_lock);
    row->addWidget(m_status);
    row->addWidget(m_switch);
    row->addWidget(m_moreButton);
    setMinimumHeight(Theme::step * 12);
    // sizePolicy() returns a copy, so the changed policy has to be set again.
    QSizePolicy retainedSize = m_moreButton->sizePolicy();
    retainedSize.setRetainSizeWhenHidden(true); // keeps all switches aligned
    m_moreButton->setSizePolicy(retainedSize);

    connect(m_moreButton, &IconButton::clicked, this,
            [this] { openMenu(m_moreButton->mapToGlobal(m_moreButton->rect().bottomLeft())); });
    // This signal also comes when setServer() moves the switch. By then m_config has the new
    // value, so both sides are equal and nothing is written back. Only a click makes them differ.
    connect(m_switch, &Switch::toggled, this, [this](bool isOn) {
        if (isOn != m_config.isEnabled)
            MCPServerConfigStore::shared().setEnabled(m_config.id, isOn);
    });
}

// m_config must be assigned before setChecked(), or the switch's handler would compare with the
// previous server's state and save a change that nobody made.
void MCPServerRow::setServer(const MCPServerConfig& config)
{
    m_config = config;
    m_symbol->setSymbol(config.transportType == MCPTransportType::http ? Symbol::globe : Symbol::terminal);
    m_title->setText(u"%1  ·  %2"_s.arg(config.name, displayName(config.transportType)));
    m_lock->setVisible(config.isEnterpriseLocked);
    m_moreButton->setVisible(!config.isEnterpriseLocked);
    m_moreButton->setAccessibleDescription(config.name);
    m_switch->setAccessibleName(config.name);
    m_switch->setChecked(config.isEnabled);
    // With MCP turned off as a whole, the switch still shows the server's own setting but can't be
    // changed.
    m_switch->setEnabled(Settings::shared().mcpEnabled() && !config.isEnterpriseLocked);
    showStatus();
}

void MCPServerRow::showStatus()
{
    const MCPServerStatus status = MCPServerStatus::of(m_config);
    m_status->setStatus(status.text, status.tone);
    // Cut to 300 characters first, so that a long error can't make the row very tall; the breaks
    // then let it wrap in a narrow row.
    m_reason->setText(withBreaksInLongWords(firstCharacters(status.reason, 300)));
    m_reason->setHidden(status.reason.isEmpty());
}

// Needs its own check for the lock, since hiding the button doesn't stop a right-click.
void MCPServerRow::contextMenuEvent(QContextMenuEvent* event)
{
    if (!m_config.isEnterpriseLocked)
        openMenu(event->globalPos());
}

// popup() returns at once, so the menu lives on the heap and deletes itself when it closes.
void MCPServerRow::openMenu(const QPoint& position)
{
    auto* menu = new QMenu(this);
    menu->setAttribute(Qt::WA_DeleteOnClose);
    menu->addAction(icon(Symbol::edit), qtTrId("settings.mcp.edit"), this, [this] {
        // The window opens through the popover's callback, so that callback carries its own copy
        // of the configuration and doesn't need this row.
        MenuBarPopover::shared().closeAndOpen([config = m_config](const auto&) {
            start(MCPServerEditorWindow::present(&MCPServerConfigStore::shared(), config), "changing an MCP server");
        });
    });
    menu->addAction(icon(Symbol::trash), qtTrId("settings.mcp.delete"), this,
                    [this] { start(askToDelete(m_config, this), "deleting an MCP server"); });
    menu->popup(position);
}
