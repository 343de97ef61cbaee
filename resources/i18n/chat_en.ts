<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="chat.askAnything"><source>Ask anything or use voice</source><translation>Ask anything or use voice</translation></message>
<message id="chat.askFollowUp"><source>Ask a follow-up question</source><translation>Ask a follow-up question</translation></message>
<message id="chat.askQuestion"><source>Ask a question</source><translation>Ask a question</translation></message>
<message id="chat.attachFile"><source>Attach text or PDF files</source><translation>Attach text or PDF files</translation></message>
<message id="chat.attachFileError"><source>Some files can't go with your question</source><translation>Some files can't go with your question</translation></message>
<message id="chat.brokenPdf"><source>“%1” can't be opened as a PDF file.</source><translation>“%1” can't be opened as a PDF file.</translation></message>
<message id="chat.delete"><source>Delete</source><translation>Delete</translation></message>
<message id="chat.deleteChatMessage"><source>It can't be brought back.</source><translation>It can't be brought back.</translation></message>
<message id="chat.deleteChatTitle"><source>Delete this chat?</source><translation>Delete this chat?</translation></message>
<message id="chat.dropFiles"><source>Drop files to ask about them</source><translation>Drop files to ask about them</translation></message>
<message id="chat.emptyFile"><source>“%1” has no text in it.</source><translation>“%1” has no text in it.</translation></message>
<message id="chat.endAnswer"><source>Stop the answer</source><translation>Stop the answer</translation></message>
<message id="chat.failed"><source>_Error: Could not get response. Please try again._</source><translation>_Error: Could not get response. Please try again._</translation></message>
<message id="chat.filesNotKept"><source>The chat keeps only the names of files. Attach them again to ask about them.</source><translation>The chat keeps only the names of files. Attach them again to ask about them.</translation></message>
<message id="chat.history"><source>Chats</source><translation>Chats</translation></message>
<message id="chat.incomplete"><source>_The AI model's response was incomplete. Please try again._</source><translation>_The AI model's response was incomplete. Please try again._</translation></message>
<message id="chat.listening"><source>Listening…</source><translation>Listening…</translation></message>
<message id="chat.modelPicker.cloud"><source>Cloud</source><translation>Cloud</translation></message>
<message id="chat.modelPicker.none"><source>No Model</source><translation>No Model</translation></message>
<message id="chat.modelPicker.ollama"><source>Ollama</source><translation>Ollama</translation></message>
<message id="chat.modelPicker.ollamaQuorMac"><source>Ollama (Quorin Mac)</source><translation>Ollama (Quorin Mac)</translation></message>
<message id="chat.modelPicker.onDevice"><source>On-device</source><translation>On-device</translation></message>
<message id="chat.newChat"><source>New Chat</source><translation>New Chat</translation></message>
<message id="chat.older"><source>Older</source><translation>Older</translation></message>
<message id="chat.outcomeOf"><source>About your earlier request “%1”:</source><translation>About your earlier request “%1”:</translation></message>
<message id="chat.processingAction"><source>_Processing action..._</source><translation>_Processing action..._</translation></message>
<message id="chat.restNotBegun"><source>What was to follow has not been begun.</source><translation>What was to follow has not been begun.</translation></message>
<message id="chat.search"><source>Search chats...</source><translation>Search chats...</translation></message>
<message id="chat.selectedText"><source>Selected Text</source><translation>Selected Text</translation></message>
<message id="chat.startConversation"><source>Start a conversation</source><translation>Start a conversation</translation></message>
<message id="chat.stopRecording"><source>Stop Recording</source><translation>Stop Recording</translation></message>
<message id="chat.thisMonth"><source>This Month</source><translation>This Month</translation></message>
<message id="chat.thisWeek"><source>This Week</source><translation>This Week</translation></message>
<message id="chat.today"><source>Today</source><translation>Today</translation></message>
<message id="chat.tooManyFiles"><source>“%1” is one too many: up to %2 files can go with a question.</source><translation>“%1” is one too many: up to %2 files can go with a question.</translation></message>
<message id="chat.unreadable"><source>“%1” can't be read: %2</source><translation>“%1” can't be read: %2</translation></message>
<message id="chat.unsupported"><source>“%1” is neither text nor a PDF file.</source><translation>“%1” is neither text nor a PDF file.</translation></message>
<message id="chat.untilQuit"><source>Until Quorin quits · %1</source><translation>Until Quorin quits · %1</translation></message>
<message id="chat.untitled"><source>New Chat</source><translation>New Chat</translation></message>
<message id="chat.voiceInput"><source>Voice Input</source><translation>Voice Input</translation></message>
<message id="chat.windowTitle"><source>Quorin Chat</source><translation>Quorin Chat</translation></message>
<message id="chat.yesterday"><source>Yesterday</source><translation>Yesterday</translation></message>
<message id="chatExtra.attach"><source>Attach</source><translation>Attach</translation></message>
<message id="chatExtra.attachFile"><source>Attach File</source><translation>Attach File</translation></message>
<message id="chatExtra.preparingAction"><source>Preparing action…</source><translation>Preparing action…</translation></message>
<message id="chatExtra.selectFiles"><source>Choose files to ask about</source><translation>Choose files to ask about</translation></message>
<message id="chatExtra.send"><source>Send</source><translation>Send</translation></message>
<message id="chatExtra.sendTooltip"><source>Send (Return)</source><translation>Send (Return)</translation></message>
<message id="chatExtra.thinking"><source>Thinking…</source><translation>Thinking…</translation></message>
<message id="explanation.askFollowUp"><source>Ask a follow-up question</source><translation>Ask a follow-up question</translation></message>
<message id="explanation.explanation"><source>Explanation</source><translation>Explanation</translation></message>
<message id="explanation.hereIsTheCode"><source>Here's the modified code.</source><translation>Here's the modified code.</translation></message>
<message id="explanation.hereIsTheText"><source>Here's the modified text.</source><translation>Here's the modified text.</translation></message>
<message id="explanation.incomplete"><source>_The AI model's response was incomplete (only contained reasoning, no actual answer). This can happen with reasoning models like DeepSeek-r1. Please try again or use a different model._</source><translation>_The AI model's response was incomplete (only contained reasoning, no actual answer). This can happen with reasoning models like DeepSeek-r1. Please try again or use a different model._</translation></message>
<message id="explanation.modifiedCode"><source>Modified Code</source><translation>Modified Code</translation></message>
<message id="explanation.modifiedText"><source>Modified Text</source><translation>Modified Text</translation></message>
<message id="explanation.question"><source>Q: %1</source><translation>Q: %1</translation></message>
<message id="explanation.selectedCode"><source>Selected Code</source><translation>Selected Code</translation></message>
<message id="explanation.staysLocal"><source>_Nothing was sent. This text was read from a window, and a cloud model doesn't get it while privacy mode is on or when it may hold a key. Choose a local model and ask again._</source><translation>_Nothing was sent. This text was read from a window, and a cloud model doesn't get it while privacy mode is on or when it may hold a key. Choose a local model and ask again._</translation></message>
<message id="explanation.tooLarge"><source>_The selection is too large for the model's context window. Try selecting a smaller portion, or switch to a cloud AI provider (like Groq) in Settings for larger ones._</source><translation>_The selection is too large for the model's context window. Try selecting a smaller portion, or switch to a cloud AI provider (like Groq) in Settings for larger ones._</translation></message>
<message id="explanation.windowTitle"><source>Code Explanation</source><translation>Code Explanation</translation></message>
<message id="llmPicker.aiProvider"><source>Model that answers</source><translation>Model that answers</translation></message>
</context>
</TS>
