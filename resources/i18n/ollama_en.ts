<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="ollamaFailure.badAddress"><source>There is no connection to Ollama: its address in the settings isn't valid.</source><translation>There is no connection to Ollama: its address in the settings isn't valid.</translation></message>
<message id="ollamaFailure.badCertificate"><source>There is no connection to Ollama: its certificate isn't trusted.</source><translation>There is no connection to Ollama: its certificate isn't trusted.</translation></message>
<message id="ollamaFailure.notRunning"><source>There is no connection to Ollama. It isn't running, or not at its address in the settings.</source><translation>There is no connection to Ollama. It isn't running, or not at its address in the settings.</translation></message>
<message id="ollamaFailure.timedOut"><source>Ollama took too long to answer: the request timed out.</source><translation>Ollama took too long to answer: the request timed out.</translation></message>
<message id="ollamaFailure.interrupted"><source>The connection to Ollama was lost before its answer was complete.</source><translation>The connection to Ollama was lost before its answer was complete.</translation></message>
<message id="ollamaFailure.refused"><source>Ollama refuses access to %1. Sign in with: ollama signin</source><translation>Ollama refuses access to %1. Sign in with: ollama signin</translation></message>
<message id="ollamaFailure.busy"><source>Ollama is busy. Try again in a moment.</source><translation>Ollama is busy. Try again in a moment.</translation></message>
<message id="ollamaFailure.promptTooLarge"><source>The text is too long for the context length of %1.</source><translation>The text is too long for the context length of %1.</translation></message>
<message id="ollamaFailure.other"><source>Ollama couldn't answer: %1</source><translation>Ollama couldn't answer: %1</translation></message>
<message id="ollamaFailure.noModel"><source>No Ollama model is chosen in the settings.</source><translation>No Ollama model is chosen in the settings.</translation></message>
<message id="ollamaFailure.notInstalled"><source>The model %1 isn't installed. Get it with: ollama pull %1</source><translation>The model %1 isn't installed. Get it with: ollama pull %1</translation></message>
<message id="ollamaFailure.unreadable"><source>The answer isn't one of Ollama's. Does another program use its address?</source><translation>The answer isn't one of Ollama's. Does another program use its address?</translation></message>
<message id="ollamaFailure.empty"><source>%1 gave an empty answer.</source><translation>%1 gave an empty answer.</translation></message>
<message id="appleIntelligence.absent"><source>Apple Intelligence isn't available on this computer. Please choose another provider in the settings.</source><translation>Apple Intelligence isn't available on this computer. Please choose another provider in the settings.</translation></message>
</context>
</TS>
