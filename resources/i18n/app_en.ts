<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="commandLine.atLogin"><source>Start in the tray without opening the settings, as at login.</source><translation>Start in the tray without opening the settings, as at login.</translation></message>
<message id="commandLine.description"><source>An AI writing assistant for every app. Without options, Quorin opens its settings.</source><translation>An AI writing assistant for every app. Without options, Quorin opens its settings.</translation></message>
<message id="commandLine.noScreen"><source>Quorin needs a graphical desktop. On Wayland, it also needs Xwayland.</source><translation>Quorin needs a graphical desktop. On Wayland, it also needs Xwayland.</translation></message>
<message id="commandLine.testMode"><source>Generate one project without opening a window; see --test-mode --help.</source><translation>Generate one project without opening a window; see --test-mode --help.</translation></message>
<message id="commandLine.unknownArgument"><source>Quorin: Unknown argument '%1'.</source><translation>Quorin: Unknown argument '%1'.</translation></message>
<message id="error.noKeyboard.message"><source>Your desktop has to allow them first. Click here to set this up.</source><translation>Your desktop has to allow them first. Click here to set this up.</translation></message>
<message id="error.noKeyboard.title"><source>Quorin's Shortcuts Don't Work Yet</source><translation>Quorin's Shortcuts Don't Work Yet</translation></message>
<message id="error.recordingEnded"><source>Not Everything Was Recorded</source><translation>Not Everything Was Recorded</translation></message>
<message id="error.recordingError"><source>Nothing Was Recorded</source><translation>Nothing Was Recorded</translation></message>
<message id="error.settingsNotSaved"><source>Your Settings Can't Be Saved</source><translation>Your Settings Can't Be Saved</translation></message>
<message id="error.speakEnglish"><source>Dictate in English</source><translation>Dictate in English</translation></message>
<message id="error.unfinishedActions.message"><source>Quorin quit before it finished these. Check whether they went through, and ask again if not.&#10;&#10;%1</source><translation>Quorin quit before it finished these. Check whether they went through, and ask again if not.&#10;&#10;%1</translation></message>
<message id="error.unfinishedActions.title"><source>Some Requests Weren't Finished</source><translation>Some Requests Weren't Finished</translation></message>
<message id="error.unsentText.message"><source>You typed this but hadn't sent it when Quorin quit. Copy it if you still need it.&#10;&#10;%1</source><translation>You typed this but hadn't sent it when Quorin quit. Copy it if you still need it.&#10;&#10;%1</translation></message>
<message id="error.unsentText.title"><source>You Were Typing Something</source><translation>You Were Typing Something</translation></message>
<message id="quit.anyway"><source>Quit Anyway</source><translation>Quit Anyway</translation></message>
<message id="quit.unsaved.message"><source>Quorin can't save this, usually because your keyring is locked. Unlock it, or copy what you need.&#10;&#10;%1</source><translation>Quorin can't save this, usually because your keyring is locked. Unlock it, or copy what you need.&#10;&#10;%1</translation></message>
<message id="quit.unsaved.title"><source>What You Typed Isn't Saved</source><translation>What You Typed Isn't Saved</translation></message>
<message id="testMode.option.config"><source>The job file, which describes what to generate.</source><translation>The job file, which describes what to generate.</translation></message>
<message id="testMode.option.ollamaModel"><source>The model to use.</source><translation>The model to use.</translation></message>
<message id="testMode.option.ollamaURL"><source>Ollama's address.</source><translation>Ollama's address.</translation></message>
<message id="testMode.option.outputDir"><source>Where to create the project's folder.</source><translation>Where to create the project's folder.</translation></message>
<message id="testMode.option.testMode"><source>Generate one project, then exit.</source><translation>Generate one project, then exit.</translation></message>
<message id="tray.openSettings"><source>Open Settings</source><translation>Open Settings</translation></message>
</context>
</TS>
