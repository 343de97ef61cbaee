<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="common.cancel"><source>Cancel</source><translation>Cancel</translation></message>
<message id="common.ok"><source>OK</source><translation>OK</translation></message>
</context>
</TS>
