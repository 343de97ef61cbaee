<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="key.altGr"><source>AltGr</source><translation>AltGr</translation></message>
<message id="key.leftAlt"><source>left Alt</source><translation>left Alt</translation></message>
<message id="key.leftControl"><source>left Ctrl</source><translation>left Ctrl</translation></message>
<message id="key.leftSuper"><source>left Super</source><translation>left Super</translation></message>
<message id="key.rightAlt"><source>right Alt</source><translation>right Alt</translation></message>
<message id="key.rightControl"><source>right Ctrl</source><translation>right Ctrl</translation></message>
<message id="key.rightSuper"><source>right Super</source><translation>right Super</translation></message>
<message id="microphone.missing"><source>No microphone was found. Connect one, then try again.</source><translation>No microphone was found. Connect one, then try again.</translation></message>
<message id="microphone.recorderMissing"><source>Quorin can't record: install the package pulseaudio-utils.</source><translation>Quorin can't record: install the package pulseaudio-utils.</translation></message>
<message id="microphone.unusable"><source>The microphone can't be used. Check it in the sound settings, then try again.</source><translation>The microphone can't be used. Check it in the sound settings, then try again.</translation></message>
<message id="speech.damaged"><source>The files for speech recognition can't be loaded. To repair them, run this in a terminal: %1</source><translation>The files for speech recognition can't be loaded. To repair them, run this in a terminal: %1</translation></message>
</context>
</TS>
