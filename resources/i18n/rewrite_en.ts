<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="rewrite.customInstruction"><source>Custom instruction...</source><translation>Custom instruction...</translation></message>
<message id="rewrite.digit"><source>Press %1 when you aren't in the text field</source><translation>Press %1 when you aren't in the text field</translation></message>
<message id="rewrite.failed"><source>Rewrite failed. %1</source><translation>Rewrite failed. %1</translation></message>
<message id="rewrite.header"><source>Rewrite as...</source><translation>Rewrite as...</translation></message>
<message id="rewrite.noProvider"><source>No AI provider configured</source><translation>No AI provider configured</translation></message>
<message id="rewrite.progress.custom"><source>Rewriting: %1...</source><translation>Rewriting: %1...</translation></message>
<message id="rewrite.progress.style"><source>Rewriting as %1...</source><translation>Rewriting as %1...</translation></message>
<message id="rewrite.retrying"><source>Retrying...</source><translation>Retrying...</translation></message>
</context>
</TS>
