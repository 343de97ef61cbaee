<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="storage.badMember"><source>“%1” is missing or has an unknown value.</source><translation>“%1” is missing or has an unknown value.</translation></message>
</context>
</TS>
