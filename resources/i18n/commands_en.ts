<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="customCommands.actionCopyToClipboard"><source>Copy it</source><translation>Copy it</translation></message>
<message id="customCommands.actionPaste"><source>Paste it</source><translation>Paste it</translation></message>
<message id="customCommands.actionShowInChat"><source>Show it in a window</source><translation>Show it in a window</translation></message>
<message id="customCommands.actionType"><source>Answer</source><translation>Answer</translation></message>
<message id="customCommands.addCommand"><source>Add Command</source><translation>Add Command</translation></message>
<message id="customCommands.copyName"><source>%1 Copy</source><translation>%1 Copy</translation></message>
<message id="customCommands.deleteCommand"><source>Delete Command</source><translation>Delete Command</translation></message>
<message id="customCommands.deleteQuestion"><source>Are you sure you want to delete "%1"?</source><translation>Are you sure you want to delete "%1"?</translation></message>
<message id="customCommands.duplicateCommand"><source>Duplicate Command</source><translation>Duplicate Command</translation></message>
<message id="customCommands.emptyHint"><source>Choose from the list or click + to add one</source><translation>Choose from the list or click + to add one</translation></message>
<message id="customCommands.emptyTitle"><source>Select a command</source><translation>Select a command</translation></message>
<message id="customCommands.enabled"><source>Enabled</source><translation>Enabled</translation></message>
<message id="customCommands.exportCommands"><source>Export Commands</source><translation>Export Commands</translation></message>
<message id="customCommands.exportFailed"><source>The Commands Couldn't Be Exported</source><translation>The Commands Couldn't Be Exported</translation></message>
<message id="customCommands.importCommands"><source>Import Commands</source><translation>Import Commands</translation></message>
<message id="customCommands.importFailed"><source>The Commands Couldn't Be Imported</source><translation>The Commands Couldn't Be Imported</translation></message>
<message id="customCommands.importSkipped"><source>Commands whose names were already in your list were skipped.</source><translation>Commands whose names were already in your list were skipped.</translation></message>
<message id="customCommands.importSuccess" numerus="yes"><source>%Ln Commands Imported</source><translation><numerusform>%Ln Command Imported</numerusform><numerusform>%Ln Commands Imported</numerusform></translation></message>
<message id="customCommands.name"><source>Name</source><translation>Name</translation></message>
<message id="customCommands.namePlaceholder"><source>Translate to French</source><translation>Translate to French</translation></message>
<message id="customCommands.newName"><source>New Command</source><translation>New Command</translation></message>
<message id="customCommands.newPhrase"><source>new command</source><translation>new command</translation></message>
<message id="customCommands.damagedPackage"><source>This file is damaged or isn't a command package.</source><translation>This file is damaged or isn't a command package.</translation></message>
<message id="customCommands.noPackage"><source>This isn't a command package, or it's larger than 16 MB.</source><translation>This isn't a command package, or it's larger than 16 MB.</translation></message>
<message id="customCommands.noPrompt.message"><source>To add one, open the settings and go to Quick Actions, then Custom Commands.</source><translation>To add one, open the settings and go to Quick Actions, then Custom Commands.</translation></message>
<message id="customCommands.noPrompt.title"><source>This Command Has No Prompt</source><translation>This Command Has No Prompt</translation></message>
<message id="customCommands.packages"><source>Quorin commands</source><translation>Quorin commands</translation></message>
<message id="customCommands.promptPlaceholder"><source>Use {{selected_text}} for the selected text, {{dictated_text}} for what you said or typed, and {{app_name}} for the name of the app.</source><translation>Use {{selected_text}} for the selected text, {{dictated_text}} for what you said or typed, and {{app_name}} for the name of the app.</translation></message>
<message id="customCommands.promptTemplate"><source>Prompt</source><translation>Prompt</translation></message>
<message id="customCommands.requiresSelectedText"><source>Needs selected text</source><translation>Needs selected text</translation></message>
<message id="customCommands.targetApps"><source>Only in</source><translation>Only in</translation></message>
<message id="customCommands.targetAppsPlaceholder"><source>All apps</source><translation>All apps</translation></message>
<message id="customCommands.triggers"><source>Phrases</source><translation>Phrases</translation></message>
<message id="customCommands.triggersHint"><source>Separate phrases with commas. The command runs when you say or type something that contains one.</source><translation>Separate phrases with commas. The command runs when you say or type something that contains one.</translation></message>
<message id="customCommands.triggersPlaceholder"><source>in french, translate to french</source><translation>in french, translate to french</translation></message>
<message id="customCommands.unnamed"><source>Unnamed</source><translation>Unnamed</translation></message>
<message id="customCommands.windowTitle"><source>Custom Commands</source><translation>Custom Commands</translation></message>
<message id="explanation.summary"><source>Summary</source><translation>Summary</translation></message>
</context>
</TS>
