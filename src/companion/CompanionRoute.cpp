/*
 * Defines the table of endpoints that the dispatcher searches, along with a few small handlers.
 * Larger handlers belong to the pairing, relay and editor code and are bound here. Method and path
 * must match exactly, and the flags decide which checks run before the handler.
 */
#include "companion/CompanionRoute.h"

#include "companion/editor/CompanionExtensionAPI.h"
#include "companion/pairing/CompanionPairingHandler.h"
#include "companion/relay/CompanionOllamaRelay.h"
#include "config/Settings.h"

using namespace Qt::StringLiterals;

namespace {

Task<CompanionHTTPResponse> health(CompanionHTTPRequest, std::stop_token)
{
    co_return CompanionHTTPResponse::json({{u"status"_s, u"ok"_s}, {u"service"_s, u"quorin-companion"_s}});
}

Task<CompanionHTTPResponse> judgeInfo(CompanionHTTPRequest, std::stop_token)
{
    // Read for each request, so a changed setting shows up in the next answer.
    const Settings& settings = Settings::shared();
    const QJsonObject judge{{u"enabled"_s, settings.judgeEnabled()},
                            {u"chat"_s, settings.judgePathEnabled(JudgmentPath::chat)}};
    co_return CompanionHTTPResponse::json({{u"judge"_s, judge}});
}

Task<CompanionHTTPResponse> pair(CompanionHTTPRequest request, std::stop_token)
{
    // Not a coroutine itself: it passes on the pairing handler's task.
    return CompanionPairingHandler::shared().handle(std::move(request));
}

} // namespace

QList<CompanionRoute> companionRoutes()
{
    namespace Editor = CompanionExtensionAPI;
    using Relay = CompanionOllamaRelay;
    // Binds a member function to the shared relay. What remains takes the request and the stop
    // token, as a route's handler must.
    const auto relay = [](auto way) { return std::bind_front(way, &Relay::shared()); };
    // Flags that aren't named keep their defaults, so a new route requires authentication and is
    // audited unless it says otherwise. For example, "/api/tags" needs a paired device and the LLM
    // Host, and is logged, but may be called from another computer.
    return {
        {.method = "GET", .path = "/health", .handler = health, .requiresAuth = false, .isAudited = false},
        {.method = "POST",
         .path = "/pair",
         .handler = pair,
         .requiresAuth = false,
         .requiresMobile = true,
         .isAudited = false},
        {.method = "POST", .path = "/api/chat", .handler = relay(&Relay::relayChat), .requiresMobile = true},
        {.method = "POST", .path = "/api/generate", .handler = relay(&Relay::relayStreaming), .requiresMobile = true},
        {.method = "GET", .path = "/api/tags", .handler = relay(&Relay::relayBuffered), .requiresMobile = true},
        {.method = "GET", .path = "/api/quor/info", .handler = judgeInfo, .requiresMobile = true},
        // The handler itself refuses callers on other computers, with an explanation.
        {.method = "POST", .path = "/ext/register", .handler = Editor::registerEditor, .requiresAuth = false},
        {.method = "GET", .path = "/ext/info", .handler = Editor::info, .requiresLoopback = true},
        {.method = "POST", .path = "/ext/provider", .handler = Editor::setProvider, .requiresLoopback = true},
        {.method = "GET", .path = "/ext/commands", .handler = Editor::commands, .requiresLoopback = true},
        {.method = "POST", .path = "/ext/complete", .handler = Editor::complete, .requiresLoopback = true},
        {.method = "GET", .path = "/ext/voice/poll", .handler = Editor::voicePoll, .requiresLoopback = true},
    };
}
