#include "chat/ChatActions.h"

#include "actions/ActionCoordinator.h"
#include "actions/ActionPromptBuilder.h"
#include "base/Log.h"
#include "config/Settings.h"
#include "mcp/MCPServerManager.h"

using namespace Qt::StringLiterals;

bool ChatActions::areAllowed(const ChatConversation& conversation)
{
    return !conversation.isConversationalOnly || Settings::shared().mcpEnabled();
}

Task<> ChatActions::awaitTools(std::stop_token stop)
{
    return MCPServerManager::shared().reconnect(2s, std::move(stop));
}

QString ChatActions::offer(const ChatConversation& conversation)
{
    const Settings& settings = Settings::shared();
    const QList<ActionProviderType> providers = ActionCoordinator::shared().providers.keys();
    const bool hasTools = settings.mcpEnabled() && !MCPServerManager::shared().allAvailableTools().isEmpty();
    if (!hasTools && (conversation.isConversationalOnly || !settings.automationEnabled()))
        return {};

    const QString block = ActionPromptBuilder::buildActionSystemPrompt(providers);
    if (block.isEmpty()) {
        logLine(u"[Quorin-Action] No providers registered — action prompt NOT injected"_s);
        return {};
    }
    logLine(u"[Quorin-Action] Injecting action prompt (%1 chars)"_s.arg(block.size()));
    return block + u"\n\n"_s;
}

QString ChatActions::offerForDictation()
{
    const QString block = Settings::shared().automationEnabled() ? offer({.isConversationalOnly = false}) : QString();
    return block.isEmpty() ? block : block + ActionPromptBuilder::presentTime() + u"\n\n"_s;
}

std::optional<ActionRequest> ChatActions::directIntent(const QString& question)
{
    const std::optional<ActionRequest> request = ActionPromptBuilder::detectDirectIntent(question);
    if (request)
        logLine(u"[Quorin-Action] Direct intent from chat: "_s + request->kind());
    return request;
}

std::optional<ActionRequest> ChatActions::takeFrom(ChatMessage& answer)
{
    const std::optional<ActionRequest> request = ActionPromptBuilder::parseActionRequest(answer.content);
    if (!request)
        return {};
    logLine(u"[Quorin-Action] Parsed action from chat: "_s + request->kind());
    const QString rest = ActionPromptBuilder::stripActionBlock(answer.content);
    answer.content = rest.isEmpty() ? qtTrId("chat.processingAction") : rest;
    return request;
}
