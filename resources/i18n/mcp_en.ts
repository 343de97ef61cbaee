<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="mcp.editor.addTitle"><source>Add MCP Server</source><translation>Add MCP Server</translation></message>
<message id="mcp.editor.args"><source>Args:</source><translation>Args:</translation></message>
<message id="mcp.editor.argsPlaceholder"><source>Arguments (space-separated)</source><translation>Arguments (space-separated)</translation></message>
<message id="mcp.editor.command"><source>Command:</source><translation>Command:</translation></message>
<message id="mcp.editor.commandPlaceholder"><source>/usr/local/bin/mcp-server-github</source><translation>/usr/local/bin/mcp-server-github</translation></message>
<message id="mcp.editor.editTitle"><source>Edit MCP Server</source><translation>Edit MCP Server</translation></message>
<message id="mcp.editor.headers"><source>Headers:</source><translation>Headers:</translation></message>
<message id="mcp.editor.headersPlaceholder"><source>Authorization: Bearer &lt;token&gt;</source><translation>Authorization: Bearer &lt;token&gt;</translation></message>
<message id="mcp.editor.name"><source>Name:</source><translation>Name:</translation></message>
<message id="mcp.editor.namePlaceholder"><source>Server name (e.g., github, slack)</source><translation>Server name (e.g., github, slack)</translation></message>
<message id="mcp.editor.timeout"><source>Timeout (s):</source><translation>Timeout (s):</translation></message>
<message id="mcp.editor.transport"><source>Transport:</source><translation>Transport:</translation></message>
<message id="mcp.editor.url"><source>URL:</source><translation>URL:</translation></message>
<message id="mcp.editor.urlPlaceholder"><source>https://example.com/mcp</source><translation>https://example.com/mcp</translation></message>
<message id="mcp.error.argumentTooLarge"><source>MCP tool argument exceeds size limit (%1 bytes)</source><translation>MCP tool argument exceeds size limit (%1 bytes)</translation></message>
<message id="mcp.error.cancelled"><source>MCP request was canceled</source><translation>MCP request was canceled</translation></message>
<message id="mcp.error.initializationFailed"><source>MCP initialization failed: %1</source><translation>MCP initialization failed: %1</translation></message>
<message id="mcp.error.keyMissing"><source>The server needs a valid key. Enter it under "Headers:".</source><translation>The server needs a valid key. Enter it under "Headers:".</translation></message>
<message id="mcp.error.notConnected"><source>MCP server is not connected</source><translation>MCP server is not connected</translation></message>
<message id="mcp.error.serverCrashed"><source>MCP server process terminated unexpectedly</source><translation>MCP server process terminated unexpectedly</translation></message>
<message id="mcp.error.serverNotAllowed"><source>MCP server '%1' is not allowed by enterprise policy</source><translation>MCP server '%1' is not allowed by enterprise policy</translation></message>
<message id="mcp.error.timeout"><source>MCP request timed out</source><translation>MCP request timed out</translation></message>
<message id="mcp.error.toolCallFailed"><source>MCP tool call failed: %1</source><translation>MCP tool call failed: %1</translation></message>
<message id="mcp.error.toolNotFound"><source>MCP tool not found: %1</source><translation>MCP tool not found: %1</translation></message>
<message id="mcp.error.transportError"><source>MCP transport error: %1</source><translation>MCP transport error: %1</translation></message>
<message id="mcp.notShown"><source>[Can't be shown here: %1]</source><translation>[Can't be shown here: %1]</translation></message>
<message id="mcp.status.connecting"><source>Connecting...</source><translation>Connecting...</translation></message>
<message id="mcp.status.disabled"><source>Disabled</source><translation>Disabled</translation></message>
<message id="mcp.status.nameTaken"><source>Another server is also called %1. Rename one of them.</source><translation>Another server is also called %1. Rename one of them.</translation></message>
<message id="mcp.status.notConnected"><source>Not connected</source><translation>Not connected</translation></message>
<message id="mcp.status.oneTool"><source>1 tool</source><translation>1 tool</translation></message>
<message id="mcp.status.tools"><source>%1 tools</source><translation>%1 tools</translation></message>
<message id="mcp.transport.http"><source>Remote (HTTP)</source><translation>Remote (HTTP)</translation></message>
<message id="mcp.transport.stdio"><source>Local (stdio)</source><translation>Local (stdio)</translation></message>
</context>
</TS>
