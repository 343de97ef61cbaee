/*
 * Turns both ways of failing, no service or an AIServiceError, into one Error for the user. Other
 * exceptions pass through unchanged.
 */
#include "wizard/ServiceFor.h"

#include "ai/AIServiceFactory.h"

Task<std::shared_ptr<AIService>> serviceFor(ModelChoice model)
{
    // This reason stays if createService returns null without throwing.
    QString reason = qtTrId("codeGen.providerMissing");
    try {
        if (auto service = co_await AIServiceFactory::createService(model.provider, model.ollamaModel))
            co_return service;
    } catch (const AIServiceError& error) {
        reason = error.message();
    }
    throw Error(qtTrId("codeGen.providerUnusable").arg(info(model.provider).displayName, reason));
}
