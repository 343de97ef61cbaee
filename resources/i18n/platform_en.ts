<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="microphone.missing"><source>No microphone was found. Connect one, then try again.</source><translation>No microphone was found. Connect one, then try again.</translation></message>
<message id="microphone.recorderMissing"><source>Quorin can't record: install the package pulseaudio-utils.</source><translation>Quorin can't record: install the package pulseaudio-utils.</translation></message>
<message id="microphone.unusable"><source>The microphone can't be used. Check it in the sound settings, then try again.</source><translation>The microphone can't be used. Check it in the sound settings, then try again.</translation></message>
</context>
</TS>
