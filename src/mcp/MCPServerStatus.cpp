/*
 * Sums up a server's state as a text, a tone and, for some failures, a reason: the checks run in a
 * fixed order, and the first that applies decides.
 */
#include "mcp/MCPServerStatus.h"

#include "config/Settings.h"
#include "mcp/MCPServerManager.h"

MCPServerStatus MCPServerStatus::of(const MCPServerConfig& config)
{
    using enum StatusLabel::Status;
    const MCPServerManager& servers = MCPServerManager::shared();
    if (!Settings::shared().mcpEnabled() || !config.isEnabled)
        return {qtTrId("mcp.status.disabled"), neutral};
    // The manager knows servers by name, so without this comparison another server's state could
    // be shown here.
    if (servers.idOf(config.name) != config.id)
        return {qtTrId("mcp.status.notConnected"), danger, qtTrId("mcp.status.nameTaken").arg(config.name)};
    if (const MCPServerManager::Connection connection = servers.connection(config.name)) {
        const qsizetype count = connection->cachedTools().size();
        return {count == 1 ? qtTrId("mcp.status.oneTool") : qtTrId("mcp.status.tools").arg(count), success};
    }
    if (servers.isStarting(config.name))
        return {qtTrId("mcp.status.connecting"), warning};
    return {qtTrId("mcp.status.notConnected"), danger, servers.lastError(config.name)};
}
