/*
 * Decides whether a model runs on the user's own computers. For Ollama, a name that ends in
 * "cloud" or a model recorded by `noteDescription` says no; for other providers, `isLocal`
 * decides. The list is only kept in memory, so descriptions have to be noted again after each
 * start.
 */
#include "ai/models/OwnComputers.h"

#include "ai/AIService.h"
#include "ai/models/OllamaModelKnowledge.h"

#include <algorithm>
#include <QJsonValue>

using namespace Qt::StringLiterals;

OwnComputers& OwnComputers::shared()
{
    // Never deleted, so it can still be used while the program exits.
    static auto* const instance = new OwnComputers;
    return *instance;
}

bool OwnComputers::isOwnModel(AIProvider provider, const QString& model)
{
    if (provider != AIProvider::ollama)
        return info(provider).isLocal;
    return !model.endsWith("cloud"_L1, Qt::CaseInsensitive) &&
           std::ranges::none_of(shared().m_cloudModels, [&](const QString& cloudModel) {
               return OllamaModelKnowledge::areSame(cloudModel, model);
           });
}

bool OwnComputers::isOwnModel(const AIService& service)
{
    return isOwnModel(service.provider(), service.model());
}

QString OwnComputers::firstModel(const QStringList& installed)
{
    const auto isOwn = [](const QString& model) { return isOwnModel(AIProvider::ollama, model); };
    const auto first = std::ranges::find_if(installed, isOwn);
    return first == installed.end() ? QString() : *first;
}

void OwnComputers::noteDescription(const QString& model, const QJsonValue& description)
{
    // The second condition keeps known cloud models from being added and announced again.
    if (description[u"remote_host"].toString().isEmpty() || !isOwnModel(AIProvider::ollama, model))
        return;
    m_cloudModels.append(model);
    Q_EMIT changed();
}
