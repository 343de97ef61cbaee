#pragma once

#include "actions/ActionProvider.h"

class MCPServerManager;

/// Calls the tool of an MCP server that a request names.
class MCPActionProvider : public ActionProvider
{
public:
    /// An output with a secret is withheld where scanning is enforced, and gets a warning elsewhere.
    MCPActionProvider(MCPServerManager& servers, bool isSecretScanningEnforced);

    /// Whether a server can be reached shows only when it is called.
    Task<std::optional<QString>> checkAvailability(std::stop_token) override { co_return std::nullopt; }
    Task<ActionTarget> settle(ActionRequest request, std::stop_token stop) override;
    Task<ActionResult> execute(ActionRequest request, ActionTarget target, std::stop_token stop) override;

private:
    Task<QString> scanOutputForSecrets(QString text, QString serverName) const;

    MCPServerManager& m_servers;
    const bool m_isSecretScanningEnforced;
};
