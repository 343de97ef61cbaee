/*
 * Tells whether a text for a model stays on the user's machines, going by the provider, the
 * model's name and what `note` has recorded. Its list is separate from the one in `OwnComputers`,
 * so a model noted there isn't known here.
 */
#include "ai/models/OwnMachines.h"

#include "ai/models/OllamaModelKnowledge.h"

#include <algorithm>
#include <QJsonValue>

using namespace Qt::StringLiterals;

OwnMachines& OwnMachines::shared()
{
    static auto* const instance = new OwnMachines;
    return *instance;
}

bool OwnMachines::read(AIProvider provider, const QString& model)
{
    if (provider != AIProvider::ollama)
        return info(provider).isLocal;
    return !model.endsWith("cloud"_L1, Qt::CaseInsensitive) &&
           std::ranges::none_of(shared().m_passedOn, [&](const QString& passedOn) {
               return OllamaModelKnowledge::areSame(passedOn, model);
           });
}

QString OwnMachines::firstModel(const QStringList& installed)
{
    const auto isOwn = [](const QString& model) { return read(AIProvider::ollama, model); };
    const auto first = std::ranges::find_if(installed, isOwn);
    return first == installed.end() ? QString() : *first;
}

void OwnMachines::note(const QString& model, const QJsonValue& description)
{
    if (description[u"remote_host"].toString().isEmpty() || !read(AIProvider::ollama, model))
        return;
    // Added before the signal, so that a slot that calls `read` already gets the new answer.
    m_passedOn.append(model);
    Q_EMIT changed();
}
