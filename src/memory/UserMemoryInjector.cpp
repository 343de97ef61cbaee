#include "memory/UserMemoryInjector.h"

#include "ai/secrets/SecretSearch.h"
#include "config/Settings.h"
#include "knowledge/RAGContextInjector.h"
#include "memory/extractors/LetterHabits.h"
#include "memory/MemoryTokenBudget.h"
#include "memory/UserMemoryRetriever.h"
#include "memory/UserMemoryStore.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// "Hi Maria," shows how the user greets people, but the name is useless in a letter to somebody else.
QString withoutName(QString fact)
{
    static const QRegularExpression greeting(
        u"^(%1)(\\S+(?: \\p{Ll}+)*) \\p{Lu}.*$"_s.arg(LetterHabits::greetingPrefix),
        QRegularExpression::UseUnicodePropertiesOption);
    return fact.replace(greeting, uR"(\1"\2" and the name)"_s);
}
} // namespace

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
    QList<UserMemoryFact> known = store.records();
    known.removeIf([staysHere = request.staysHere()](const UserMemoryFact& fact) {
        return LetterHabits::isSomebodyElses(fact.content) || (!staysHere && !secretsByShape(fact.content).isEmpty());
    });
    const QList<UserMemoryFact> facts = UserMemoryRetriever::retrieve(known, request.context.appType, budget);
    if (facts.isEmpty())
        return prompt;
    QStringList lines;
    for (const UserMemoryFact& fact : facts) {
        store.markUsed(fact.id);
        lines << u"- "_s + withoutName(fact.content);
    }
    lines.removeDuplicates();
    return u"<user_memory>\nKnown facts about the user. Use these to personalize your response:\n"_s +
           lines.join(u'\n') + u"\n</user_memory>\n\n"_s + prompt;
}
