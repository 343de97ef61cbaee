#pragma once

#include "dictation/Transcript.h"

/// Quick checks that find out which feature a transcript is for, without asking a model.
namespace RequestClassifiers {
bool isReadmeGenerationRequest(const Transcript& transcript);
bool isCodeGenerationRequest(const Transcript& transcript);
/// Whether a script is enough for a code generation request.
bool isScriptRequest(const Transcript& transcript);
bool isExplanationRequest(const Transcript& transcript);
bool isImprovementRequest(const Transcript& transcript);
/// Only true if email actions are on.
bool isTriageRequest(const Transcript& transcript);
/// Whether the text mentions the user's own email, messages, or appointments. Only true if automation is on.
bool isAboutPersonalData(const Transcript& transcript);
/// True for questions to the chat and, if automation is on, requests about email, messages, and appointments.
bool isGeneralQuestion(const Transcript& transcript);
} // namespace RequestClassifiers
