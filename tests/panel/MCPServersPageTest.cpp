/*
 * Follows two rows of the server page, an ordinary server and one locked by an administrator, from
 * the disabled state through starting to switching off. The store supplies the rows, the manager
 * their status, and the locked row must refuse changes throughout.
 */
#include "config/Settings.h"
#include "mcp/MCPServerConfigStore.h"
#include "mcp/MCPServerManager.h"
#include "panel/Controls.h"
#include "panel/pages/Pages.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedSecretStore.h"
#include "support/ToolServer.h"
#include "ui/controls/Switch.h"

#include <gtest/gtest.h>
#include <QContextMenuEvent>
#include <QMenu>

using namespace Qt::StringLiterals;

TEST(MCPServersPageTest, UpdatesRowsAndLocksManagedServers)
{
    install<SecretStore, ScriptedSecretStore>();
    MCPServerConfigStore& store = MCPServerConfigStore::shared();
    // The stored servers have to be loaded before the test adds its own.
    ASSERT_TRUE(waitUntil([&] { return store.isLoaded(); }));
    store.save(toolServer());
    store.save({.name = u"wiki"_s, .transportType = MCPTransportType::http, .isEnterpriseLocked = true});
    const std::unique_ptr<QWidget> page(newMCPServersPage());
    // Becomes null if the switch is deleted, which shows later whether the row was updated in
    // place or built anew.
    const QPointer own = controlNamed<Switch>(*page, u"scripted"_s);
    auto* locked = controlNamed<Switch>(*page, u"wiki"_s);
    EXPECT_FALSE(own->isEnabled());

    Settings::shared().mcpEnabled.set(true);
    MCPServerManager::shared().startEnabledServers(store);
    ASSERT_TRUE(waitUntil([&] { return shows(*page, u"6 tools"_s); }));
    EXPECT_TRUE(shows(*locked->parentWidget(), u"Not connected"_s));
    // The server was saved without a URL, so its connection is bound to fail and the row has to
    // give the reason.
    EXPECT_TRUE(shows(*locked->parentWidget(), u"MCP transport error: Invalid URL for HTTP server 'wiki'"_s));
    EXPECT_FALSE(locked->isEnabled());

    ASSERT_TRUE(own);
    // Switching off must also withdraw the server's tools.
    own->click();
    EXPECT_TRUE(shows(*own->parentWidget(), u"Disabled"_s));
    EXPECT_TRUE(MCPServerManager::shared().allAvailableTools().isEmpty());

    const auto menuOf = [](QWidget* row) {
        QContextMenuEvent click(QContextMenuEvent::Mouse, {}, {});
        QApplication::sendEvent(row, &click);
        return row->findChild<QMenu*>();
    };
    // A locked row must not open a menu at all.
    EXPECT_FALSE(menuOf(locked->parentWidget()));
    EXPECT_TRUE(menuOf(own->parentWidget()));
    await(MCPServerManager::shared().shutdownAll());
}
