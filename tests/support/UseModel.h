#pragma once

#include "ai/CurrentAIService.h"
#include "config/Settings.h"
#include "support/Await.h"
#include "support/HttpServer.h"

/// Has the program's questions answered by this server from now on, as one that has worked before.
inline void useModel(const HttpServer& model)
{
    Settings::shared().ollamaBaseURL.set(model.url());
    Settings::shared().aiProvider.set(int(AIProvider::ollama));
    Settings::shared().file().setValue(QStringLiteral("hasModelFinishedText"), true);
    CurrentAIService::shared();
    turnEventLoop(); // it follows the settings when the event loop runs
}
