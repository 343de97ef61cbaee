<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="recording.aiFormatting"><source>Your words become finished text</source><translation>Your words become finished text</translation></message>
<message id="recording.heard"><source>Heard so far</source><translation>Heard so far</translation></message>
<message id="recording.keepHoldingKeys"><source>Hold the keys while you speak</source><translation>Hold the keys while you speak</translation></message>
<message id="recording.listening"><source>Listening…</source><translation>Listening…</translation></message>
<message id="recording.processing"><source>Working on it…</source><translation>Working on it…</translation></message>
<message id="recording.processingIn"><source>Finished speaking?</source><translation>Finished speaking?</translation></message>
<message id="recording.releaseKeysNow"><source>Release the keys to finish</source><translation>Release the keys to finish</translation></message>
<message id="recording.releaseWhenDone"><source>Release the keys, or just go on</source><translation>Release the keys, or just go on</translation></message>
</context>
</TS>
