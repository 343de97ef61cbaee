#pragma once

#include "ai/CurrentAIService.h"
#include "config/Settings.h"
#include "support/Await.h"
#include "support/HttpServer.h"

/// Has the program's questions answered by this server from now on.
inline void useModel(const HttpServer& model)
{
    Settings::shared().ollamaBaseURL.set(model.url());
    Settings::shared().aiProvider.set(int(AIProvider::ollama));
    CurrentAIService::shared();
    turnEventLoop(); // it follows the settings when the event loop runs
}
