#pragma once

#include "base/Task.h"
#include "dictation/Transcript.h"

/// Questions about what is selected, answered in the explanation window. Nothing is pasted.
namespace ExplanationRequests {

/// Two routes. With neither a selection nor the window's text they throw a `MissingInputError`, and the error of a
/// model that fails.
Task<bool> processExplanationRequest(Transcript transcript, std::stop_token stop);
Task<bool> processImprovementRequest(Transcript transcript, std::stop_token stop);

/// Each returns the current model's reply as it came, or throws its error.
Task<QString> getExplanation(QString code, QString question, std::stop_token stop);
Task<QString> getTextExplanation(QString text, QString question, std::stop_token stop);
Task<QString> getImprovement(QString code, QString question, std::stop_token stop);

} // namespace ExplanationRequests
