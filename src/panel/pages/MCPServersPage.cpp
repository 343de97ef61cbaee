/*
 * Builds the page for MCP servers, with the main switch, the server list and buttons to add a
 * server or manage policies. Only the add button is tied to the main setting here; the list
 * follows that setting by itself, and the policies stay within reach because they're opened from
 * the automation page too.
 */
#include "config/Settings.h"
#include "mcp/editor/MCPServerEditorWindow.h"
#include "mcp/MCPServerConfigStore.h"
#include "panel/mcp/MCPServerList.h"
#include "panel/pages/Pages.h"
#include "panel/pages/SettingsPage.h"
#include "panel/rows/BoundRows.h"
#include "ui/labels/Label.h"
#include "workflows/manager/PolicyManagerWindowController.h"

using namespace BoundRows;

QWidget* newMCPServersPage()
{
    Setting<bool>& isOn = Settings::shared().mcpEnabled;
    // Passes no configuration, unlike the edit action in a server's row, so the editor starts with
    // a new server.
    const auto addServer = [] {
        start(MCPServerEditorWindow::present(&MCPServerConfigStore::shared()), "adding an MCP server");
    };
    return SettingsPage::page({
        SettingsPage::text(qtTrId("settings.mcp.description")),
        SettingsPage::card({switchRow(Symbol::switches, qtTrId("settings.mcp.enableLabel"), isOn)}),
        SettingsPage::group(qtTrId("settings.mcp.servers"), {new MCPServerList}),
        SettingsPage::sideBySide({
            enabledBy(isOn, SettingsPage::action(Symbol::add, qtTrId("settings.mcp.addServer"), addServer)),
            SettingsPage::action(Symbol::policies, qtTrId("settings.automation.managePolicies"),
                                 [] { PolicyManagerWindowController::shared().showWindow(); }),
        }),
        new Label(qtTrId("settings.mcp.securityNote"), Theme::Text::caption),
    });
}
