#pragma once

#include "dictation/Transcript.h"

/// Cheap tests that tell which feature a transcript is for, without asking a model.
namespace RequestClassifiers {
bool isReadmeGenerationRequest(const Transcript& transcript);
bool isCodeGenerationRequest(const Transcript& transcript);
/// Of a code generation request: whether a script is enough.
bool isScriptRequest(const Transcript& transcript);
bool isExplanationRequest(const Transcript& transcript);
bool isImprovementRequest(const Transcript& transcript);
/// Only while mail actions are on.
bool isTriageRequest(const Transcript& transcript);
/// Whether it names the user's own mails, messages or appointments, while automation is on.
bool isAboutOwnThings(const Transcript& transcript);
/// For the chat: something to answer, or to do with mails, messages and appointments while automation is on.
bool isGeneralQuestion(const Transcript& transcript);
} // namespace RequestClassifiers
