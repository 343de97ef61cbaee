#pragma once

#include "ai/CurrentAIService.h"
#include "ai/QuietRequest.h"
#include "config/Settings.h"
#include "support/Await.h"
#include "support/HttpServer.h"

/// From now on, the program sends its prompts to this server. It also counts as a model that has worked before.
/// Requests that nobody is waiting for are sent at once.
inline void useModel(const HttpServer& model)
{
    Settings::shared().ollamaBaseURL.set(model.url());
    Settings::shared().aiProvider.set(int(AIProvider::ollama));
    Settings::shared().file().setValue(QStringLiteral("hasModelFinishedText"), true);
    QuietRequest::pause = {};
    CurrentAIService::shared();
    turnEventLoop(); // applies the settings
}
