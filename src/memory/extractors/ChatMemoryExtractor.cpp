#include "memory/extractors/ChatMemoryExtractor.h"

#include "ai/models/OwnComputers.h"
#include "ai/QuietRequest.h"
#include "ai/ReplyJson.h"
#include "ai/secrets/SecretSearch.h"
#include "base/Log.h"
#include "memory/UserMemoryInjector.h"
#include "memory/UserMemoryMaintenance.h"
#include "memory/UserMemoryStore.h"

using namespace Qt::StringLiterals;
using ChatMemoryExtractor::Turn;

namespace {
constexpr MemoryCategory categories[] = {MemoryCategory::techStack, MemoryCategory::preference,
                                         MemoryCategory::contactName, MemoryCategory::terminology};

/// Lets the model say which of the known facts is no longer true. Only a model can tell in every language.
QString promptForOutdated()
{
    constexpr qsizetype maxFacts = 30;
    QStringList knownFacts;
    for (const UserMemoryFact& fact : UserMemoryStore::shared().records()) {
        if (knownFacts.size() < maxFacts && fact.isActive && std::ranges::count(categories, fact.category) > 0 &&
            !mayHaveSecret(fact.content))
            knownFacts << u"- "_s + fact.content;
    }
    if (knownFacts.isEmpty())
        return {};
    return u"\n\nAlready known:\n"_s + knownFacts.join(u'\n') +
           u"\nIf the user says that one of these is no longer true, add a \"replaces\" field to the object that says "
           "what is true now, with the known statement word for word."_s;
}

/// Turns off the outdated fact, so that the user can turn it on again if the model was wrong.
void replaceFact(const QString& outdated, const QString& current)
{
    UserMemoryStore& store = UserMemoryStore::shared();
    for (const UserMemoryFact& fact : store.records()) {
        if (fact.content == outdated || fact.content == current)
            store.setActive(fact.id, fact.content == current);
    }
}

QString promptFor(const QList<Turn>& messages)
{
    // Leave out the answers. They're long, and don't contain anything that the user said.
    QStringList lines;
    for (const Turn& turn : messages.last(std::min<qsizetype>(10, messages.size()))) {
        if (turn.isByUser)
            lines << u"user: "_s + turn.content;
    }
    return u"Extract factual preferences or information the user stated about themselves from this conversation. "
           "Return ONLY a JSON array of objects with \"category\" and \"content\" fields. Categories: techStack, "
           "preference, contactName, terminology. Each content is a short statement that is understood by itself, "
           "such as \"Uses Rust at work\"; for contactName it is the name alone. Return [] if none found."_s +
           promptForOutdated() + u"\n\nConversation:\n"_s + lines.join(u'\n');
}
} // namespace

Task<> ChatMemoryExtractor::extract(QList<Turn> messages, std::shared_ptr<AIService> aiService)
{
    if (messages.size() < 4 || std::ranges::count(messages, true, &Turn::isByUser) < 2 ||
        !UserMemoryInjector::mayShareWith(aiService->provider(), aiService->model()) ||
        !UserMemoryMaintenance::canLearn())
        co_return;
    const QString prompt = promptFor(messages);
    // Nobody is waiting for this, so don't ask the user about a password.
    if (!OwnComputers::isOwnModel(*aiService) && !(co_await secretsIn(prompt)).isEmpty())
        co_return;
    QString reply;
    try {
        reply = co_await QuietRequest::formatText(
            aiService, prompt,
            {.appName = u"memory-extractor"_s, .appType = TextFormat::rawPrompt, .maxAnswerLength = 500});
    } catch (const AIServiceError& error) {
        co_return logLine(u"[Quorin] Chat memory extraction failed: %1"_s.arg(name(error.kind)));
    }
    for (const QJsonValue fact : arrayIn(reply).value_or(QJsonArray())) {
        const std::optional<MemoryCategory> category = memoryCategoryFrom(fact[u"category"].toString());
        QString content = fact[u"content"].toString().trimmed();
        if (!category || content.isEmpty())
            continue;
        if (category == MemoryCategory::contactName) // otherwise, the name would be taken for the user's own
            content.prepend(u"Someone the user writes to: "_s);
        UserMemoryMaintenance::saveWithDedup(content, *category);
        if (const QString outdated = fact[u"replaces"].toString(); !outdated.isEmpty())
            replaceFact(outdated, content);
    }
}
