#include "app/Connections.h"

#include "chat/ChatController.h"
#include "dictation/PasteManager.h"
#include "dictation/RequestClassifiers.h"

void connectAreas()
{
    // The first that matches a dictated text answers it.
    PasteManager::shared().setRoutes({
        {[](const Transcript& transcript) { return RequestClassifiers::isGeneralQuestion(transcript.text); },
         [](Transcript transcript, std::stop_token stop) {
             return ChatController::shared().answerDictated(transcript.text, std::move(stop));
         }},
    });
}
