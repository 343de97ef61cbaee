#include "knowledge/RAGContextInjector.h"

#include "ai/prompts/Instruction.h"
#include "ai/prompts/TextRequest.h"
#include "base/Log.h"
#include "config/Settings.h"
#include "knowledge/RAGManager.h"

using namespace Qt::StringLiterals;

namespace {
bool refuse(const QString& reason)
{
    logLine(u"RAGContextInjector: "_s + reason);
    return false;
}

/// Questions get every passage that might answer them. Text in the user's name is for other people, so it only gets
/// passages that are clearly related. Text that is simply written down needs little beyond its own words.
PassageChoice passagesFor(const PromptRequest& request)
{
    using enum TextFormat::Kind;
    const TextFormat::Kind kind = request.context.appType.kind;
    if (request.context.background == Background::code || kind == code || kind == terminal)
        return {.minGain = 0.25, .manner = Manners::code};
    if (kind == rawPrompt && request.context.background != Background::personal)
        return {};
    const bool hasRecipient = kind == email || kind == message || kind == slack;
    // These limits were tested with diaries, statements, and price lists in three languages.
    PassageChoice choice{.minGain = 0.3,
                         .minShared = 0.3,
                         .manner = hasRecipient ? Manners::mail : QString(),
                         .isForNewText = asksForText(request.userText)};
    if (keepsDictatedWords(request.userText, request.context))
        choice.maxCount = 3;
    return choice;
}
} // namespace

bool RAGContextInjector::shouldInjectRAG(const PromptRequest& request)
{
    if (!Settings::shared().ragEnabled())
        return false;
    if (RAGManager::shared().sources().isEmpty())
        return refuse(u"No chunks indexed"_s);
    if (request.context.appType.kind == TextFormat::translation)
        return refuse(u"Skipping for translation context"_s);
    if (Settings::shared().ragPrivacyMode() && !request.staysLocal())
        return refuse(u"Privacy mode ON - skipping cloud provider '%1'. Turn off Privacy Mode to use RAG with cloud "
                      "providers."_s.arg(info(request.provider).name));
    return true;
}

Task<QString> RAGContextInjector::prependContext(QString prompt, PromptRequest request, std::stop_token stop)
{
    if (Settings::shared().ragEnabled())
        co_await RAGManager::shared().load();
    if (!shouldInjectRAG(request))
        co_return prompt;
    PassageChoice choice = passagesFor(request);
    choice.leavesComputer = !request.staysLocal();
    co_await RAGManager::shared().indexChangedSources(5s, stop);
    const std::optional<QString> passages =
        co_await RAGManager::shared().retrieveContext(request.subjects(), request.model, choice, stop);
    if (!passages)
        co_return prompt;
    co_return u"<personal_knowledge>\nThe following information from your personal knowledge base may be relevant:\n\n"_s +
        *passages + u"\n</personal_knowledge>\n\n"_s + prompt;
}
