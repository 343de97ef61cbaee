<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="commandLine.atLogin"><source>Start as the desktop does at login, without opening the settings.</source><translation>Start as the desktop does at login, without opening the settings.</translation></message>
<message id="commandLine.description"><source>Language models behind the keyboard of every application. Without options, Quorin starts in the tray.</source><translation>Language models behind the keyboard of every application. Without options, Quorin starts in the tray.</translation></message>
<message id="commandLine.noScreen"><source>Quorin needs a screen. Under Wayland it needs Xwayland, too.</source><translation>Quorin needs a screen. Under Wayland it needs Xwayland, too.</translation></message>
<message id="commandLine.testMode"><source>Generate one project without a screen; see --test-mode --help.</source><translation>Generate one project without a screen; see --test-mode --help.</translation></message>
<message id="commandLine.unknownArgument"><source>Quorin: Unknown argument '%1'.</source><translation>Quorin: Unknown argument '%1'.</translation></message>
<message id="error.noKeyboard.message"><source>Your desktop has to allow it once. Click here to set it up.</source><translation>Your desktop has to allow it once. Click here to set it up.</translation></message>
<message id="error.noKeyboard.title"><source>Quorin Can't See Your Keys</source><translation>Quorin Can't See Your Keys</translation></message>
<message id="error.recordingEnded"><source>Not All Was Recorded</source><translation>Not All Was Recorded</translation></message>
<message id="error.recordingError"><source>Nothing Was Recorded</source><translation>Nothing Was Recorded</translation></message>
<message id="error.settingsNotSaved"><source>Your Settings Can't Be Saved</source><translation>Your Settings Can't Be Saved</translation></message>
<message id="error.speakEnglish"><source>Speak English</source><translation>Speak English</translation></message>
<message id="error.unfinishedActions.message"><source>Quorin quit before this was done. Check it, and ask again if you still need it.&#10;&#10;%1</source><translation>Quorin quit before this was done. Check it, and ask again if you still need it.&#10;&#10;%1</translation></message>
<message id="error.unfinishedActions.title"><source>Not Everything Was Done</source><translation>Not Everything Was Done</translation></message>
<message id="testMode.notAllowed"><source>Your organization doesn't allow Ollama models, which jobs are run with.</source><translation>Your organization doesn't allow Ollama models, which jobs are run with.</translation></message>
<message id="testMode.option.config"><source>The job: what to generate.</source><translation>The job: what to generate.</translation></message>
<message id="testMode.option.ollamaModel"><source>The model that writes it.</source><translation>The model that writes it.</translation></message>
<message id="testMode.option.ollamaURL"><source>Where Ollama answers.</source><translation>Where Ollama answers.</translation></message>
<message id="testMode.option.outputDir"><source>Where the project gets its folder.</source><translation>Where the project gets its folder.</translation></message>
<message id="testMode.option.testMode"><source>Generate one project, then end.</source><translation>Generate one project, then end.</translation></message>
<message id="tray.openSettings"><source>Open Settings</source><translation>Open Settings</translation></message>
</context>
</TS>
