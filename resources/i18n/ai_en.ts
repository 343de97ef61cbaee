<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="aiService.keyringLocked"><source>Quorin can't read your API keys yet. Unlock your keyring, and it goes on by itself.</source><translation>Quorin can't read your API keys yet. Unlock your keyring, and it goes on by itself.</translation></message>
<message id="aiService.unavailable"><source>No language model is set up yet. Open the settings from the tray icon, then choose Ollama or enter an API key.</source><translation>No language model is set up yet. Open the settings from the tray icon, then choose Ollama or enter an API key.</translation></message>
<message id="aiService.unavailable.title"><source>AI Service Not Available</source><translation>AI Service Not Available</translation></message>
</context>
</TS>
