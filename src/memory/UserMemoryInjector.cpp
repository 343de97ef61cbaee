/*
 * Puts stored facts about the user before a prompt, if the settings allow it for the model. The
 * facts are a working copy that is filtered for secrets, reworded and then narrowed down by the
 * retriever to a token budget. Only the facts that remain are marked as used in the store.
 */
#include "memory/UserMemoryInjector.h"

#include "ai/secrets/SecretSearch.h"
#include "config/Settings.h"
#include "knowledge/RAGContextInjector.h"
#include "memory/extractors/LetterHabits.h"
#include "memory/MemoryTokenBudget.h"
#include "memory/UserMemoryMaintenance.h"
#include "memory/UserMemoryRetriever.h"
#include "memory/UserMemoryStore.h"

using namespace Qt::StringLiterals;

bool UserMemoryInjector::mayShareWith(AIProvider provider, const QString& model)
{
    const Settings& settings = Settings::shared();
    // Privacy mode makes no difference for the user's own models, but turning memory off applies
    // to them too.
    return settings.userMemoryEnabled() &&
           (OwnComputers::isOwnModel(provider, model) || !settings.userMemoryPrivacyMode());
}

bool UserMemoryInjector::shouldInjectMemory(const PromptRequest& request)
{
    return mayShareWith(request.provider, request.model) && !UserMemoryStore::shared().records().isEmpty();
}

QString UserMemoryInjector::prependMemory(const QString& prompt, const PromptRequest& request)
{
    if (!shouldInjectMemory(request))
        return prompt;
    UserMemoryStore& store = UserMemoryStore::shared();
    // A knowledge block reduces the budget to 70%, for example from 2000 tokens to 1400.
    const int budget =
        MemoryTokenBudget::tokenBudget(request.provider, request.model, RAGContextInjector::shouldInjectRAG(request));
    QList<UserMemoryFact> candidates = store.records();
    if (!request.staysLocal())
        candidates.removeIf([](const UserMemoryFact& fact) { return mayHaveSecret(fact.content); });
    // Done before retrieving, so that the retriever works with the text that ends up in the
    // prompt.
    for (UserMemoryFact& fact : candidates)
        fact.content = LetterHabits::withoutName(fact.content);
    const QList<UserMemoryFact> facts = UserMemoryRetriever::retrieve(candidates, request.context.appType, budget);
    if (facts.isEmpty())
        return prompt;
    QStringList lines;
    for (const UserMemoryFact& fact : facts) {
        // The copies keep their IDs, so the stored fact is found even if its text was changed
        // above.
        store.markUsed(fact.id);
        lines << u"- "_s + fact.content;
    }
    return u"<user_memory>\nKnown facts about the user. Use these to personalize your response:\n"_s +
           lines.join(u'\n') + u"\n</user_memory>\n\n"_s + prompt;
}
