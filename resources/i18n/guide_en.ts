<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="userGuide.aiChat"><source>AI Chat</source><translation>AI Chat</translation></message>
<message id="userGuide.aiProviders"><source>AI Providers</source><translation>AI Providers</translation></message>
<message id="userGuide.automation"><source>Automation</source><translation>Automation</translation></message>
<message id="userGuide.clipboardHistory"><source>Clipboard History</source><translation>Clipboard History</translation></message>
<message id="userGuide.commandsReference"><source>Commands Reference</source><translation>Commands Reference</translation></message>
<message id="userGuide.customCommands"><source>Custom Commands</source><translation>Custom Commands</translation></message>
<message id="userGuide.gettingStarted"><source>Getting Started</source><translation>Getting Started</translation></message>
<message id="userGuide.judgment"><source>LLM-as-judge</source><translation>LLM-as-judge</translation></message>
<message id="userGuide.llmHost"><source>LLM Host</source><translation>LLM Host</translation></message>
<message id="userGuide.mcpServers"><source>MCP Servers</source><translation>MCP Servers</translation></message>
<message id="userGuide.noBrowser"><source>Couldn't Open a Browser</source><translation>Couldn't Open a Browser</translation></message>
<message id="userGuide.noBrowserMessage"><source>The documentation is at %1</source><translation>The documentation is at %1</translation></message>
<message id="userGuide.openDocumentation"><source>Open Full Documentation</source><translation>Open Full Documentation</translation></message>
<message id="userGuide.personalKnowledge"><source>Personal Knowledge</source><translation>Personal Knowledge</translation></message>
<message id="userGuide.sections"><source>Sections</source><translation>Sections</translation></message>
<message id="userGuide.terminalIntegration"><source>Terminal Integration</source><translation>Terminal Integration</translation></message>
<message id="userGuide.userMemory"><source>User Memory</source><translation>User Memory</translation></message>
<message id="userGuide.voiceCommands"><source>Voice Commands</source><translation>Voice Commands</translation></message>
<message id="userGuide.voiceTextInput"><source>Voice &amp; Text Input</source><translation>Voice &amp; Text Input</translation></message>
<message id="userGuide.windowTitle"><source>Quorin User Guide</source><translation>Quorin User Guide</translation></message>
<message id="userGuide.worksEverywhere"><source>Works Everywhere</source><translation>Works Everywhere</translation></message>
<message id="userGuide.writingCoach"><source>Writing Coach</source><translation>Writing Coach</translation></message>
</context>
</TS>
