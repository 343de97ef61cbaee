<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context><name></name>
<message id="rag.error.embeddingFailed"><source>Failed to generate embedding</source><translation>Failed to generate embedding</translation></message>
<message id="rag.error.encoding"><source>Unable to read file encoding</source><translation>Unable to read file encoding</translation></message>
<message id="rag.error.fileNotFound"><source>File not found:</source><translation>File not found:</translation></message>
<message id="rag.error.fileTooLarge"><source>File is larger than 100 MB:</source><translation>File is larger than 100 MB:</translation></message>
<message id="rag.error.indexCorrupted"><source>RAG index is corrupted. Please reindex.</source><translation>RAG index is corrupted. Please reindex.</translation></message>
<message id="rag.error.memoryFull"><source>Some files weren't read because your computer is running out of memory. Remove sources that you don't need, or close other programs and click Reindex All.</source><translation>Some files weren't read because your computer is running out of memory. Remove sources that you don't need, or close other programs and click Reindex All.</translation></message>
<message id="rag.error.ollamaNotAvailable"><source>Ollama is not available for embeddings</source><translation>Ollama is not available for embeddings</translation></message>
<message id="rag.error.permissionDenied"><source>Permission denied:</source><translation>Permission denied:</translation></message>
<message id="rag.error.unsupportedFileType"><source>Unsupported file type:</source><translation>Unsupported file type:</translation></message>
</context>
</TS>
