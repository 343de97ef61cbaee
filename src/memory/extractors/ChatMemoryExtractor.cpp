#include "memory/extractors/ChatMemoryExtractor.h"

#include "ai/ReplyJson.h"
#include "ai/secrets/SecretSearch.h"
#include "base/Log.h"
#include "memory/UserMemoryInjector.h"
#include "memory/UserMemoryMaintenance.h"
#include "memory/UserMemoryStore.h"

using namespace Qt::StringLiterals;
using ChatMemoryExtractor::Turn;

namespace {
/// No comparison of words shows that "I moved to Kiel" makes "Lives in Bonn" untrue, but the model knows.
QString knownFacts()
{
    QStringList lines;
    for (const UserMemoryFact& fact : UserMemoryStore::shared().records()) {
        const bool isStatement =
            fact.category == MemoryCategory::preference || fact.category == MemoryCategory::techStack;
        if (isStatement && fact.isActive && lines.size() < 50 && secretsByShape(fact.content).isEmpty())
            lines << u"- "_s + fact.content;
    }
    return lines.isEmpty() ? QString()
                           : u" These facts are already known. If something the user said makes one of them untrue, "
                             "copy that one into a third field, \"replaces\":\n"_s +
                                 lines.join(u'\n');
}

/// The user can switch the fact on again if the model was wrong.
void switchOff(const QString& content)
{
    UserMemoryStore& store = UserMemoryStore::shared();
    for (const UserMemoryFact& fact : store.records()) {
        if (fact.content == content)
            store.setActive(fact.id, false);
    }
}

QString promptFor(const QList<Turn>& messages)
{
    // Leave out the answers. They're long, and don't contain anything that the user said.
    QStringList lines;
    for (const Turn& turn : messages.last(std::min<qsizetype>(10, messages.size()))) {
        if (turn.isUsers)
            lines << u"user: "_s + turn.content;
    }
    return u"Extract factual preferences or information the user stated about themselves from this conversation. "
           "Return ONLY a JSON array of objects with \"category\" and \"content\" fields. Categories: techStack, "
           "preference, contactName, terminology. Each content is a short statement that is understood by itself, "
           "such as \"Uses Rust at work\"; for contactName it is the name alone. Return [] if none found."_s +
           knownFacts() + u"\n\nConversation:\n"_s + lines.join(u'\n');
}
} // namespace

Task<> ChatMemoryExtractor::extract(QList<Turn> messages, std::shared_ptr<AIService> aiService)
{
    if (messages.size() < 4 || std::ranges::count(messages, true, &Turn::isUsers) < 2 ||
        !UserMemoryInjector::mayTell(aiService->provider(), aiService->model()) || !UserMemoryMaintenance::canLearn())
        co_return;
    QString reply;
    try {
        reply = co_await aiService->formatText(promptFor(messages),
                                               {.appName = u"memory-extractor"_s, .appType = TextFormat::rawPrompt});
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
        if (const QString untrue = fact[u"replaces"].toString().trimmed(); untrue != content)
            switchOff(untrue);
    }
}
