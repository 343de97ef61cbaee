<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="audio.error.languageNotFetched"><source>So far, Quorin only understands English. To dictate in your language, download its speech model (670 MB) by running this in a terminal:&#10;%1</source><translation>So far, Quorin only understands English. To dictate in your language, download its speech model (670 MB) by running this in a terminal:&#10;%1</translation></message>
<message id="audio.error.languageUnknown"><source>Quorin can't understand your language yet, but you can dictate in English.</source><translation>Quorin can't understand your language yet, but you can dictate in English.</translation></message>
<message id="dictation.asHeard.message"><source>Quorin needs a language model to turn your words into finished text. You can choose one in the settings.</source><translation>Quorin needs a language model to turn your words into finished text. You can choose one in the settings.</translation></message>
<message id="dictation.asHeard.title"><source>Pasted Word for Word</source><translation>Pasted Word for Word</translation></message>
<message id="dictation.emptyReply"><source>The model's answer is empty.</source><translation>The model's answer is empty.</translation></message>
<message id="dictation.failed.message"><source>%1

Your own words are on the clipboard:

%2</source><translation>%1

Your own words are on the clipboard:

%2</translation></message>
<message id="dictation.limit"><source>%1 is overloaded, or you've reached your limit. Try again later.</source><translation>%1 is overloaded, or you've reached your limit. Try again later.</translation></message>
<message id="ollama.connection.title"><source>Ollama Couldn't Format Your Text</source><translation>Ollama Couldn't Format Your Text</translation></message>
<message id="paste.cells.message"><source>It doesn't fit into the selected cells. Quorin replaces only text, not numbers or formulas, and the cells have to be next to each other. Your text is on the clipboard, so you can paste it somewhere else.</source><translation>It doesn't fit into the selected cells. Quorin replaces only text, not numbers or formulas, and the cells have to be next to each other. Your text is on the clipboard, so you can paste it somewhere else.</translation></message>
<message id="paste.clipboardHeld.message"><source>Another program is blocking the clipboard. Select the text here and copy it:</source><translation>Another program is blocking the clipboard. Select the text here and copy it:</translation></message>
<message id="paste.failed.message"><source>The window you were writing in didn't accept it. Click where you want it, then press Ctrl + V.</source><translation>The window you were writing in didn't accept it. Click where you want it, then press Ctrl + V.</translation></message>
<message id="paste.failed.title"><source>Your Text Couldn't Be Pasted</source><translation>Your Text Couldn't Be Pasted</translation></message>
<message id="paste.formatLost"><source>Pictures, links, tables, or comments in the selected text may be gone. Press Ctrl + Z to get them back.</source><translation>Pictures, links, tables, or comments in the selected text may be gone. Press Ctrl + Z to get them back.</translation></message>
<message id="paste.formulaLost"><source>If this replaced a formula, press Ctrl + Z to get it back.</source><translation>If this replaced a formula, press Ctrl + Z to get it back.</translation></message>
<message id="paste.noKeys.message"><source>Press Ctrl + V. In a terminal, press Ctrl + Shift + V.</source><translation>Press Ctrl + V. In a terminal, press Ctrl + Shift + V.</translation></message>
<message id="paste.notReplaced.message"><source>The selected text wasn't replaced. Select what you want to replace, or click where you want the new text. Then press Ctrl + V.</source><translation>The selected text wasn't replaced. Select what you want to replace, or click where you want the new text. Then press Ctrl + V.</translation></message>
<message id="paste.numbersKept"><source>Quorin only changed text, not numbers. If it replaced a formula, press Ctrl + Z to get it back.</source><translation>Quorin only changed text, not numbers. If it replaced a formula, press Ctrl + Z to get it back.</translation></message>
<message id="paste.placeLeft.message"><source>Click where you want it, then press Ctrl + V.</source><translation>Click where you want it, then press Ctrl + V.</translation></message>
<message id="paste.ready.title"><source>Your Text Is Ready</source><translation>Your Text Is Ready</translation></message>
<message id="recording.aiFormatting"><source>Turning your words into finished text</source><translation>Turning your words into finished text</translation></message>
<message id="recording.doubt"><source>Don't see your text?</source><translation>Don't see your text?</translation></message>
<message id="recording.heard"><source>Heard so far</source><translation>Heard so far</translation></message>
<message id="recording.keepHoldingKeys"><source>Hold the keys while you speak</source><translation>Hold the keys while you speak</translation></message>
<message id="recording.listening"><source>Listening…</source><translation>Listening…</translation></message>
<message id="recording.nothingHeard"><source>Quorin didn't hear any words</source><translation>Quorin didn't hear any words</translation></message>
<message id="recording.offer"><source>Not right?</source><translation>Not right?</translation></message>
<message id="recording.pasteYourself"><source>Click where you want it, then press Ctrl + V.</source><translation>Click where you want it, then press Ctrl + V.</translation></message>
<message id="recording.processing"><source>Working on it…</source><translation>Working on it…</translation></message>
<message id="recording.processingIn"><source>Finished speaking?</source><translation>Finished speaking?</translation></message>
<message id="recording.releaseKeysNow"><source>Release the keys to finish</source><translation>Release the keys to finish</translation></message>
<message id="recording.releaseWhenDone"><source>Release the keys, or keep talking</source><translation>Release the keys, or keep talking</translation></message>
<message id="recording.speakAgain"><source>Say it again. If that doesn't help, turn up your microphone in the sound settings.</source><translation>Say it again. If that doesn't help, turn up your microphone in the sound settings.</translation></message>
<message id="recording.starting"><source>Starting your microphone</source><translation>Starting your microphone</translation></message>
<message id="recording.unheard"><source>Quorin can't hear you</source><translation>Quorin can't hear you</translation></message>
<message id="recording.verbatim"><source>Pasted word for word</source><translation>Pasted word for word</translation></message>
<message id="recording.wait"><source>Please wait…</source><translation>Please wait…</translation></message>
<message id="route.actionsOff.message"><source>Give it access to your email, messages, and calendar in the Setup Wizard, and it will do what you asked.</source><translation>Give it access to your email, messages, and calendar in the Setup Wizard, and it will do what you asked.</translation></message>
<message id="route.actionsOff.title"><source>Quorin Isn't Set Up for That Yet</source><translation>Quorin Isn't Set Up for That Yet</translation></message>
<message id="route.askInstead"><source>Treat It as a Request</source><translation>Treat It as a Request</translation></message>
<message id="route.failed.message"><source>Something went wrong. Please try again.</source><translation>Something went wrong. Please try again.</translation></message>
<message id="route.failed.title"><source>Your Request Couldn't Be Answered</source><translation>Your Request Couldn't Be Answered</translation></message>
<message id="route.refused.message"><source>The model's answer may not be what you asked for:

%1</source><translation>The model's answer may not be what you asked for:

%1</translation></message>
<message id="route.refused.title"><source>Use This Text?</source><translation>Use This Text?</translation></message>
<message id="route.refused.use"><source>Use It</source><translation>Use It</translation></message>
<message id="route.replaceSelection.message"><source>As text, “%1” would replace what's selected.</source><translation>As text, “%1” would replace what's selected.</translation></message>
<message id="route.replaceSelection.title"><source>Is This a Request for Quorin?</source><translation>Is This a Request for Quorin?</translation></message>
<message id="route.unread.message"><source>Quorin can't read what's selected in this app. If you use this text, it replaces that:

%1</source><translation>Quorin can't read what's selected in this app. If you use this text, it replaces that:

%1</translation></message>
<message id="route.unread.title"><source>Replace What's Selected?</source><translation>Replace What's Selected?</translation></message>
<message id="route.writeInstead"><source>Write It as Text</source><translation>Write It as Text</translation></message>
<message id="selection.noCode.message"><source>Select the code or text you mean, then ask again.</source><translation>Select the code or text you mean, then ask again.</translation></message>
<message id="selection.noCode.title"><source>Nothing Is Selected</source><translation>Nothing Is Selected</translation></message>
<message id="selection.noText.message"><source>Select the text you mean, then ask again.</source><translation>Select the text you mean, then ask again.</translation></message>
<message id="selection.noText.title"><source>No Text Is Selected</source><translation>No Text Is Selected</translation></message>
<message id="terminal.dangerous.message"><source>%1

%2</source><translation>%1

%2</translation></message>
<message id="terminal.dangerous.pasteAnyway"><source>Paste Anyway</source><translation>Paste Anyway</translation></message>
<message id="terminal.dangerous.title"><source>This Command Could Do Damage</source><translation>This Command Could Do Damage</translation></message>
<message id="textInput.appContext"><source>For %1</source><translation>For %1</translation></message>
<message id="textInput.next"><source>Runs after your last request</source><translation>Runs after your last request</translation></message>
<message id="textInput.placeholder"><source>Ask a question, or say what to write</source><translation>Ask a question, or say what to write</translation></message>
<message id="textInput.textSelected"><source>Text selected</source><translation>Text selected</translation></message>
<message id="textInput.title"><source>Type a Command</source><translation>Type a Command</translation></message>
<message id="voiceCommand.createApp"><source>create a script that</source><translation>create a script that, create a script to, create a script which, generate a script that, generate a script to, generate a script which, write a script that, write a script to, write a script which, write me a script, make a script that, make a script to, make me a script, build a script that, build a script to, create a bash script, write a bash script, generate a bash script, create a shell script, write a shell script, generate a shell script, create a python script, write a python script, generate a python script</translation></message>
<message id="voiceCommand.explain"><source>explain this</source><translation>explain this, explain the code, explain the selected, explain the selection, explain what this, what does this code do, what does this function do, what is this code doing, how does this code work, how does this function work, what does this mean</translation></message>
<message id="voiceCommand.improve"><source>fix this code</source><translation>fix this code, fix the code, fix this function, fix the bug in this, fix the selected code, improve this code, improve the code, improve this function, improve the selected code, refactor this, refactor the code, optimize this code, optimize the code, optimise this code, clean up this code, clean up the code</translation></message>
<message id="voiceCommand.readme"><source>create a readme</source><translation>create a readme, create the readme, generate a readme, generate the readme, write a readme, write the readme, make a readme</translation></message>
<message id="voiceCommand.translate"><source>translate</source><translation>translate, say this in, say it in</translation></message>
</context>
</TS>
