<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="companion.error.certificate"><source>The server's certificate can't be made or used.</source><translation>The server's certificate can't be made or used.</translation></message>
<message id="companion.error.devicesUnreadable"><source>The paired devices can't be read right now.</source><translation>The paired devices can't be read right now.</translation></message>
<message id="companion.error.noAddress"><source>This computer has no address at which a device could reach it. Connect it to your network, then try again.</source><translation>This computer has no address at which a device could reach it. Connect it to your network, then try again.</translation></message>
<message id="companion.error.notStarted"><source>Couldn't start the proxy: %1</source><translation>Couldn't start the proxy: %1</translation></message>
<message id="companion.error.pairingCancelled"><source>The pairing was cancelled.</source><translation>The pairing was cancelled.</translation></message>
<message id="companion.error.port"><source>%1 is not a port between 1 and 65535.</source><translation>%1 is not a port between 1 and 65535.</translation></message>
<message id="companion.error.portTaken"><source>Another program already uses port %1. Quit it, or choose another port.</source><translation>Another program already uses port %1. Quit it, or choose another port.</translation></message>
<message id="companion.error.publicIP"><source>Couldn't detect public IP — check your network and try again.</source><translation>Couldn't detect public IP — check your network and try again.</translation></message>
<message id="companion.error.switchedOff"><source>The LLM Host is switched off.</source><translation>The LLM Host is switched off.</translation></message>
</context>
</TS>
