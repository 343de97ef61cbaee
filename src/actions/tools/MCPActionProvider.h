#pragma once

#include "actions/ActionProvider.h"

class MCPServerManager;

/// Calls tools on MCP servers.
class MCPActionProvider : public ActionProvider
{
public:
    /// If a tool's output contains a secret, it's withheld if scanning is enforced, and shown with a warning otherwise.
    MCPActionProvider(MCPServerManager& servers, bool isSecretScanningEnforced);

    /// Always succeeds, because only calling a server shows whether it can be reached.
    Task<std::optional<QString>> checkAvailability(std::stop_token) override { co_return std::nullopt; }
    Task<ActionTarget> resolve(ActionRequest request, std::stop_token stop) override;
    Task<ActionResult> execute(ActionRequest request, ActionTarget target, std::stop_token stop) override;

private:
    Task<QString> scanOutputForSecrets(QString text, QString serverName) const;

    MCPServerManager& m_servers;
    const bool m_isSecretScanningEnforced;
};
