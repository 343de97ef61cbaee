<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="chat.failed"><source>_Error: Could not get response. Please try again._</source><translation>_Error: Could not get response. Please try again._</translation></message>
<message id="chat.incomplete"><source>_The AI model's response was incomplete. Please try again._</source><translation>_The AI model's response was incomplete. Please try again._</translation></message>
<message id="chat.untitled"><source>New Chat</source><translation>New Chat</translation></message>
</context>
</TS>
