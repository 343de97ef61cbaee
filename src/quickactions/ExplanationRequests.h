#pragma once

#include "base/Task.h"
#include "dictation/Transcript.h"

/// Answers questions about selected text in the explanation window. Nothing is pasted.
namespace ExplanationRequests {

/// These functions handle dictated and typed requests, each as the `handle` of a `Route`. They throw a
/// `MissingInputError` if there's neither selected text nor text from the window, and the model's error if it fails.
Task<bool> processExplanationRequest(Transcript transcript, std::stop_token stop);
Task<bool> processImprovementRequest(Transcript transcript, std::stop_token stop);

/// These return the current model's unchanged reply, or throw its error.
Task<QString> getExplanation(QString code, QString question, std::stop_token stop);
Task<QString> getTextExplanation(QString text, QString question, std::stop_token stop);
Task<QString> getImprovement(QString code, QString question, std::stop_token stop);

} // namespace ExplanationRequests
