<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="error.noKeyboard.message"><source>This session keeps the keyboard from programs. Log in to an X11 session to dictate.</source><translation>This session keeps the keyboard from programs. Log in to an X11 session to dictate.</translation></message>
<message id="error.noKeyboard.title"><source>Quorin Can't See Your Keys</source><translation>Quorin Can't See Your Keys</translation></message>
<message id="error.recordingError"><source>Nothing Was Recorded</source><translation>Nothing Was Recorded</translation></message>
</context>
</TS>
