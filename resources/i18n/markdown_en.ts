<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="common.copied"><source>Copied</source><translation>Copied</translation></message>
<message id="common.copy"><source>Copy</source><translation>Copy</translation></message>
</context>
</TS>
