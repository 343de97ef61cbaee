<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="judgment.acceptAsIs"><source>Accept As Is</source><translation>Accept As Is</translation></message>
<message id="judgment.acceptEdited"><source>Accept Edited</source><translation>Accept Edited</translation></message>
<message id="judgment.answer"><source>Answer</source><translation>Answer</translation></message>
<message id="judgment.objection"><source>The judge did not approve the answer.</source><translation>The judge did not approve the answer.</translation></message>
<message id="judgment.reject"><source>Reject</source><translation>Reject</translation></message>
<message id="judgment.rejected"><source>The judge found a fault in this answer</source><translation>The judge found a fault in this answer</translation></message>
<message id="judgment.request"><source>Request</source><translation>Request</translation></message>
<message id="judgment.retry"><source>Try Again</source><translation>Try Again</translation></message>
<message id="judgment.uncertain"><source>The judge is not sure about this answer</source><translation>The judge is not sure about this answer</translation></message>
<message id="judgment.unreadable"><source>The judge’s reply could not be read.</source><translation>The judge’s reply could not be read.</translation></message>
</context>
</TS>
