/*
 * Keeps a card of server rows in line with the configurations cached in the store. Changes to the
 * store, to the server manager or to the setting that turns MCP on all lead to refresh(). It
 * rebuilds the rows only if the ids or their order differ, then passes every configuration to the
 * row with the same index.
 */
#include "panel/mcp/MCPServerList.h"

#include "config/Settings.h"
#include "mcp/MCPServerConfigStore.h"
#include "mcp/MCPServerManager.h"
#include "panel/mcp/MCPServerRow.h"
#include "ui/labels/Label.h"
#include "ui/labels/StoreNotice.h"
#include "ui/settings/SettingsCard.h"

#include <QVBoxLayout>

MCPServerList::MCPServerList()
    : m_card(new SettingsCard),
      m_noServersNote(new Label(qtTrId("settings.mcp.noServers"), Theme::Text::body, Label::Tone::secondary))
{
    MCPServerConfigStore& store = MCPServerConfigStore::shared();
    auto* column = new QVBoxLayout(this);
    column->addWidget(new StoreNotice(store, this));
    column->addWidget(m_card);
    column->addWidget(m_noServersNote);

    connect(&store, &SealedTable::changed, this, &MCPServerList::refresh);
    connect(&MCPServerManager::shared(), &MCPServerManager::mcpServersChanged, this, &MCPServerList::refresh);
    // The rows read this setting when they decide whether their switch can be used.
    Settings::shared().mcpEnabled.whenChanged(this, [this] { refresh(); });
    refresh();
}

void MCPServerList::refresh()
{
    const QList<MCPServerConfig> configs = MCPServerConfigStore::shared().cachedConfigs();
    // Compares ids in order, so an edited name or a flipped switch keeps the rows, while a changed
    // order replaces them.
    if (!std::ranges::equal(configs, m_serverIds, {}, &MCPServerConfig::id)) {
        for (QWidget* row : std::exchange(m_rows, {})) {
            // Hidden at once so that old and new rows don't show together. The deletion waits for
            // the event loop, because a signal from one of these rows may still be in progress.
            row->hide();
            row->deleteLater();
        }
        m_serverIds.clear();
        for (const MCPServerConfig& config : configs) {
            m_serverIds.append(config.id);
            m_card->addRow(m_rows.emplaceBack(new MCPServerRow));
        }
    }
    for (qsizetype index = 0; index < configs.size(); ++index)
        m_rows[index]->setServer(configs[index]);
    m_card->setHidden(configs.isEmpty());
    // Until the store has loaded, an empty list doesn't mean that there are no servers.
    m_noServersNote->setVisible(configs.isEmpty() && MCPServerConfigStore::shared().isLoaded());
}
