<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="companion.error.certificate"><source>The server's certificate can't be made or used.</source><translation>The server's certificate can't be made or used.</translation></message>
<message id="companion.error.devicesUnreadable"><source>The paired devices can't be read right now.</source><translation>The paired devices can't be read right now.</translation></message>
<message id="companion.error.port"><source>%1 is not a port between 1 and 65535.</source><translation>%1 is not a port between 1 and 65535.</translation></message>
<message id="companion.error.signingKey"><source>The signing key can't be made or used.</source><translation>The signing key can't be made or used.</translation></message>
</context>
</TS>
