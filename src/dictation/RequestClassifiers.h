#pragma once

#include <QString>

/// Cheap tests that tell which feature a transcript is for, without asking a model.
namespace RequestClassifiers {
bool isReadmeGenerationRequest(const QString& transcript);
bool isCodeGenerationRequest(const QString& transcript);
/// Of a code generation request: whether a script is enough.
bool isScriptRequest(const QString& transcript);
bool isExplanationRequest(const QString& transcript);
bool isImprovementRequest(const QString& transcript);
/// For the chat: something to answer, or to do with mails, messages and appointments while automation is on.
bool isGeneralQuestion(const QString& transcript);
} // namespace RequestClassifiers
