#pragma once

#include "base/http/HttpRequest.h"
#include "companion/http/CompanionHTTPRequest.h"
#include "companion/http/CompanionHTTPResponse.h"
#include "companion/relay/ConcurrencyLimit.h"
#include "companion/relay/JudgedChat.h"

/// Time limits for Ollama's answer: how long Ollama may send nothing, and how long the whole answer may take.
struct RelayLimits
{
    std::chrono::milliseconds listTimeout = 120s;
    std::chrono::milliseconds answerTimeout = 300s; ///< an answer that isn't streamed sends nothing until it's complete
    std::chrono::milliseconds total = 600s;
    /// Added to both limits, for each byte of the request: without a graphics card, Ollama needs a long time to read a
    /// prompt.
    std::chrono::milliseconds timePerByte = 20ms;
    std::chrono::milliseconds judge = 90s; ///< devices wait 120 s for a frame
    int places = 4;
};

/// Forwards a paired device's request to Ollama on this computer. The body is never changed. If the device disconnects,
/// its request is canceled.
class CompanionOllamaRelay
{
public:
    static CompanionOllamaRelay& shared();

    /// Without an address, follows the settings.
    explicit CompanionOllamaRelay(std::optional<QString> ollamaBase = {}, RelayLimits limits = {});

    /// Returns Ollama's status and body, or 502.
    Task<CompanionHTTPResponse> relayBuffered(CompanionHTTPRequest request, std::stop_token stop);
    /// Sends status 200 first, then Ollama's lines as they arrive. If Ollama fails, the last line says so.
    Task<CompanionHTTPResponse> relayStreaming(CompanionHTTPRequest request, std::stop_token stop);
    /// Like `relayStreaming`, but the judge checks the answer if the settings ask for that and the device doesn't opt
    /// out.
    Task<CompanionHTTPResponse> relayChat(CompanionHTTPRequest request, std::stop_token stop);

private:
    HttpRequest buildUpstream(const CompanionHTTPRequest& request, std::chrono::milliseconds silence,
                              std::chrono::milliseconds reading = 0ms) const;
    CompanionHTTPResponse streamed(const CompanionHTTPRequest& request, std::optional<JudgedChat> chat);
    Task<> runStreaming(HttpRequest upstream, std::optional<JudgedChat> chat, CompanionResponseWriter* writer,
                        std::stop_token stop);

    const std::optional<QString> m_ollamaBase;
    const RelayLimits m_limits;
    ConcurrencyLimit m_concurrency;
};
