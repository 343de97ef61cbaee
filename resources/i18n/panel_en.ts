<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="aiProviderSettings.apiKey"><source>API key</source><translation>API key</translation></message>
<message id="aiProviderSettings.status"><source>Status</source><translation>Status</translation></message>
<message id="judge.costNote"><source>Each answer that is judged costs a second request and takes longer.</source><translation>Each answer that is judged costs a second request and takes longer.</translation></message>
<message id="judge.description"><source>A second model reads the answers you choose below before you get them. When it finds a fault, you decide what happens.</source><translation>A second model reads the answers you choose below before you get them. When it finds a fault, you decide what happens.</translation></message>
<message id="judge.enableTitle"><source>Judge answers</source><translation>Judge answers</translation></message>
<message id="judge.pathChat"><source>Chat</source><translation>Chat</translation></message>
<message id="judge.pathCodeGen"><source>Code generation</source><translation>Code generation</translation></message>
<message id="judge.pathOrganizer"><source>Directory organizer</source><translation>Directory organizer</translation></message>
<message id="judge.pathRewrite"><source>Writing Coach</source><translation>Writing Coach</translation></message>
<message id="judge.pathScreenshot"><source>Screenshot names</source><translation>Screenshot names</translation></message>
<message id="judge.pathsHeader"><source>Answers to Judge</source><translation>Answers to Judge</translation></message>
<message id="loginItem.error"><source>The Login Setting Stays as It Was</source><translation>The Login Setting Stays as It Was</translation></message>
<message id="ollama.checking"><source>Checking…</source><translation>Checking…</translation></message>
<message id="ollama.getAModel"><source>Ollama runs, but has no model yet. Type this in a terminal to get one. It appears here by itself.</source><translation>Ollama runs, but has no model yet. Type this in a terminal to get one. It appears here by itself.</translation></message>
<message id="ollama.install"><source>Ollama runs language models on this computer, for free. The setup guide shows how to install it. As soon as it runs, you see it here.</source><translation>Ollama runs language models on this computer, for free. The setup guide shows how to install it. As soon as it runs, you see it here.</translation></message>
<message id="ollama.noModels"><source>No model yet</source><translation>No model yet</translation></message>
<message id="ollama.noModelsFound"><source>No models found</source><translation>No models found</translation></message>
<message id="ollama.notRunning"><source>Not connected</source><translation>Not connected</translation></message>
<message id="ollama.running"><source>Running</source><translation>Running</translation></message>
<message id="ollama.setupGuide"><source>Setup Guide</source><translation>Setup Guide</translation></message>
<message id="quickActions.askAI"><source>Ask AI</source><translation>Ask AI</translation></message>
<message id="settings.provider.apiKeyConfigured"><source>Saved</source><translation>Saved</translation></message>
<message id="settings.provider.apiKeyNotSaved"><source>The API Key Was Not Saved</source><translation>The API Key Was Not Saved</translation></message>
<message id="settings.provider.apiKeyNotSavedReason"><source>If your keyring is locked, unlock it and try again.</source><translation>If your keyring is locked, unlock it and try again.</translation></message>
<message id="settings.provider.apiKeyPlaceholder"><source>Paste the key here</source><translation>Paste the key here</translation></message>
<message id="settings.provider.apiKeyPrompt"><source>It is stored where only you can read it. Empty the field to remove it.</source><translation>It is stored where only you can read it. Empty the field to remove it.</translation></message>
<message id="settings.provider.apiKeyRequired"><source>Missing</source><translation>Missing</translation></message>
<message id="settings.provider.apiKeyTitle"><source>API Key for %1</source><translation>API Key for %1</translation></message>
<message id="settings.provider.changeApiKey"><source>Change…</source><translation>Change…</translation></message>
<message id="settings.provider.configureApiKey"><source>Configure API key</source><translation>Configure API key</translation></message>
<message id="settings.provider.connectionHeader"><source>Connection</source><translation>Connection</translation></message>
<message id="settings.provider.forbidden"><source>Your organization doesn’t allow %1. Choose another.</source><translation>Your organization doesn’t allow %1. Choose another.</translation></message>
<message id="settings.provider.getAKey"><source>You get a key on the website of %1, where you need an account. Paste it here, and Quorin can use it at once.</source><translation>You get a key on the website of %1, where you need an account. Paste it here, and Quorin can use it at once.</translation></message>
<message id="settings.provider.header"><source>Provider</source><translation>Provider</translation></message>
<message id="settings.provider.keyringLocked"><source>Keyring locked</source><translation>Keyring locked</translation></message>
<message id="settings.provider.label"><source>AI provider</source><translation>AI provider</translation></message>
<message id="settings.provider.managed"><source>Managed</source><translation>Managed</translation></message>
<message id="settings.provider.managedByOrganization"><source>Managed by your organization</source><translation>Managed by your organization</translation></message>
<message id="settings.provider.model"><source>Model</source><translation>Model</translation></message>
<message id="settings.provider.modelHeader"><source>Model</source><translation>Model</translation></message>
<message id="settings.provider.noOnDeviceModel"><source>This computer doesn’t have Apple Intelligence.</source><translation>This computer doesn’t have Apple Intelligence.</translation></message>
<message id="settings.provider.noRemoteMachine"><source>This computer isn’t connected to another one that runs Quorin.</source><translation>This computer isn’t connected to another one that runs Quorin.</translation></message>
<message id="settings.provider.setApiKey"><source>Set…</source><translation>Set…</translation></message>
<message id="settings.provider.wayCloud"><source>With an API key</source><translation>With an API key</translation></message>
<message id="settings.provider.wayCloudSteps"><source>Choose any other provider above and paste your key.</source><translation>Choose any other provider above and paste your key.</translation></message>
<message id="settings.provider.wayLocal"><source>Free, on this computer</source><translation>Free, on this computer</translation></message>
<message id="settings.provider.wayLocalSteps"><source>Choose Ollama (Local) above. Your texts stay with you.</source><translation>Choose Ollama (Local) above. Your texts stay with you.</translation></message>
<message id="settings.provider.waysHeader"><source>Two Ways to a Language Model</source><translation>Two Ways to a Language Model</translation></message>
<message id="settings.section.aiProvider"><source>AI Provider</source><translation>AI Provider</translation></message>
<message id="settings.section.judgment"><source>LLM-as-judge</source><translation>LLM-as-judge</translation></message>
<message id="settings.section.quickActions"><source>Quick Actions</source><translation>Quick Actions</translation></message>
<message id="settings.section.system"><source>Settings</source><translation>Settings</translation></message>
<message id="settings.system.dark"><source>Dark</source><translation>Dark</translation></message>
<message id="settings.system.general"><source>General</source><translation>General</translation></message>
<message id="settings.system.light"><source>Light</source><translation>Light</translation></message>
<message id="settings.system.likeTheSystem"><source>System</source><translation>System</translation></message>
<message id="settings.system.speechLanguage"><source>Speech language</source><translation>Speech language</translation></message>
<message id="settings.system.speechLanguage.english"><source>English</source><translation>English</translation></message>
<message id="settings.system.speechLanguage.system"><source>System language</source><translation>System language</translation></message>
<message id="settings.system.startAtLogin"><source>Start at login</source><translation>Start at login</translation></message>
<message id="settings.system.theme"><source>Theme</source><translation>Theme</translation></message>
<message id="settingsExtra.quit"><source>Quit Quorin</source><translation>Quit Quorin</translation></message>
</context>
</TS>
