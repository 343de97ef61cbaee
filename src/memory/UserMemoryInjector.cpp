#include "memory/UserMemoryInjector.h"

#include "config/Settings.h"
#include "knowledge/RAGContextInjector.h"
#include "memory/MemoryTokenBudget.h"
#include "memory/UserMemoryRetriever.h"
#include "memory/UserMemoryStore.h"

using namespace Qt::StringLiterals;

bool UserMemoryInjector::mayTell(AIProvider provider, const QString& model)
{
    const Settings& settings = Settings::shared();
    return settings.userMemoryEnabled() && (OwnMachines::read(provider, model) || !settings.userMemoryPrivacyMode());
}

bool UserMemoryInjector::shouldInjectMemory(const PromptRequest& request)
{
    return mayTell(request.provider, request.model) && !UserMemoryStore::shared().records().isEmpty();
}

QString UserMemoryInjector::prependMemory(const QString& prompt, const PromptRequest& request)
{
    if (!shouldInjectMemory(request))
        return prompt;
    UserMemoryStore& store = UserMemoryStore::shared();
    const int budget =
        MemoryTokenBudget::tokenBudget(request.provider, request.model, RAGContextInjector::shouldInjectRAG(request));
    const QList<UserMemoryFact> facts = UserMemoryRetriever::retrieve(store.records(), request.context.appType, budget);
    if (facts.isEmpty())
        return prompt;
    QString block = u"<user_memory>\nKnown facts about the user. Use these to personalize your response:\n"_s;
    for (const UserMemoryFact& fact : facts) {
        store.markUsed(fact.id);
        block += u"- "_s + fact.content + u'\n';
    }
    return block + u"</user_memory>\n\n"_s + prompt;
}
