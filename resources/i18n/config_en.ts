<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="tone.auto"><source>Auto</source><translation>Auto</translation></message>
<message id="tone.formal"><source>Formal</source><translation>Formal</translation></message>
<message id="tone.assertive"><source>Assertive</source><translation>Assertive</translation></message>
<message id="tone.empathetic"><source>Empathetic</source><translation>Empathetic</translation></message>
<message id="tone.concise"><source>Concise</source><translation>Concise</translation></message>
<message id="tone.detailed"><source>Detailed</source><translation>Detailed</translation></message>
<message id="tone.humorous"><source>Humorous</source><translation>Humorous</translation></message>
</context>
</TS>
