<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="secrets.blocked.message"><source>It seems to contain secrets, which your organisation doesn't let anyone send to a language model:</source><translation>It seems to contain secrets, which your organisation doesn't let anyone send to a language model:</translation></message>
<message id="secrets.blocked.title"><source>This text wasn't sent to %1</source><translation>This text wasn't sent to %1</translation></message>
<message id="secrets.cancelled"><source>The request was cancelled.</source><translation>The request was cancelled.</translation></message>
<message id="secrets.notSent"><source>The text wasn't sent because it seems to contain secrets.</source><translation>The text wasn't sent because it seems to contain secrets.</translation></message>
<message id="secrets.question.keep"><source>Don't Send</source><translation>Don't Send</translation></message>
<message id="secrets.question.message"><source>It seems to contain secrets:</source><translation>It seems to contain secrets:</translation></message>
<message id="secrets.question.send"><source>Send Anyway</source><translation>Send Anyway</translation></message>
<message id="secrets.question.title"><source>Send this text to %1?</source><translation>Send this text to %1?</translation></message>
</context>
</TS>
