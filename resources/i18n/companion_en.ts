<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="companion.error.certificate"><source>Quorin couldn't create or load the server's certificate.</source><translation>Quorin couldn't create or load the server's certificate.</translation></message>
<message id="companion.error.devicesUnreadable"><source>Quorin can't read the list of paired devices right now.</source><translation>Quorin can't read the list of paired devices right now.</translation></message>
<message id="companion.error.noAddress"><source>Other devices can't reach this computer. Connect it to your network, then try again.</source><translation>Other devices can't reach this computer. Connect it to your network, then try again.</translation></message>
<message id="companion.error.notStarted"><source>Couldn't start the proxy: %1</source><translation>Couldn't start the proxy: %1</translation></message>
<message id="companion.error.pairingCancelled"><source>The pairing was canceled.</source><translation>The pairing was canceled.</translation></message>
<message id="companion.error.port"><source>%1 isn't a port between 1 and 65535.</source><translation>%1 isn't a port between 1 and 65535.</translation></message>
<message id="companion.error.portTaken"><source>Port %1 is already in use, maybe by somebody else's Quorin on this computer. Choose another port.</source><translation>Port %1 is already in use, maybe by somebody else's Quorin on this computer. Choose another port.</translation></message>
<message id="companion.error.publicIP"><source>Couldn't detect public IP — check your network and try again.</source><translation>Couldn't detect public IP — check your network and try again.</translation></message>
<message id="companion.error.switchedOff"><source>The LLM Host is turned off.</source><translation>The LLM Host is turned off.</translation></message>
</context>
</TS>
