<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="screenContext.addApp"><source>Block an App</source><translation>Block an App</translation></message>
<message id="screenContext.addAppMessage"><source>Enter the app's name or window class. Quorin will never read that app's windows.</source><translation>Enter the app's name or window class. Quorin will never read that app's windows.</translation></message>
<message id="screenContext.alwaysBlocked"><source>Password managers and the desktop's password prompts are always blocked.</source><translation>Password managers and the desktop's password prompts are always blocked.</translation></message>
<message id="screenContext.appPlaceholder"><source>Firefox</source><translation>Firefox</translation></message>
<message id="screenContext.blockedApps"><source>Blocked Apps</source><translation>Blocked Apps</translation></message>
<message id="screenContext.cloudWarning"><source>Screen content may be sent to cloud AI providers.</source><translation>Screen content may be sent to cloud AI providers.</translation></message>
<message id="screenContext.description"><source>Captures visible text from the frontmost app window to give the AI context about what you're looking at.</source><translation>Captures visible text from the frontmost app window to give the AI context about what you're looking at.</translation></message>
<message id="screenContext.enable"><source>Screen Context Awareness</source><translation>Screen Context Awareness</translation></message>
<message id="screenContext.localOnly"><source>Screen content is only sent to local AI providers (Ollama).</source><translation>Screen content is only sent to local AI providers (Ollama).</translation></message>
<message id="screenContext.noBlockedApps"><source>No blocked apps</source><translation>No blocked apps</translation></message>
<message id="screenContext.privacyMode"><source>Privacy mode (local AI only)</source><translation>Privacy mode (local AI only)</translation></message>
</context>
</TS>
