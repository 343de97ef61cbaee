#pragma once

#include "base/http/HttpRequest.h"
#include "companion/http/CompanionHTTPRequest.h"
#include "companion/http/CompanionHTTPResponse.h"
#include "companion/relay/ConcurrencyLimit.h"
#include "companion/relay/JudgedChat.h"

struct RelayLimits
{
    // How long Ollama may send nothing. An answer may take as long as it needs.
    std::chrono::milliseconds listTimeout = 120s;
    std::chrono::milliseconds answerTimeout = 300s; ///< long, because an unstreamed answer arrives all at once
    /// Added to `answerTimeout` for each byte of the request, because Ollama needs a long time to read a prompt without
    /// a graphics card.
    std::chrono::milliseconds timePerByte = 20ms;
    std::chrono::milliseconds judgeTimeout = 90s; ///< must be less than the 120 s that devices wait for a frame
    int maxRequests = 4;                          ///< how many requests Ollama gets at a time; others wait in line
};

/// Forwards a paired device's request to Ollama on this computer. The body is never changed. If the device disconnects,
/// its request is canceled.
class CompanionOllamaRelay
{
public:
    static CompanionOllamaRelay& shared();

    /// Uses the address in the settings unless one is given.
    explicit CompanionOllamaRelay(std::optional<QString> ollamaBase = {}, RelayLimits limits = {});

    /// Returns Ollama's status and body, or status 502 if Ollama can't be reached.
    Task<CompanionHTTPResponse> relayBuffered(CompanionHTTPRequest request, std::stop_token stop);
    /// Sends status 200 first, then Ollama's lines as they arrive. If Ollama fails, the last line says so.
    Task<CompanionHTTPResponse> relayStreaming(CompanionHTTPRequest request, std::stop_token stop);
    /// Like `relayStreaming`, but the judge checks the answer if the settings ask for that and the device doesn't opt
    /// out.
    Task<CompanionHTTPResponse> relayChat(CompanionHTTPRequest request, std::stop_token stop);

private:
    HttpRequest buildUpstream(const CompanionHTTPRequest& request, std::chrono::milliseconds silence) const;
    CompanionHTTPResponse streamed(const CompanionHTTPRequest& request, std::optional<JudgedChat> chat);
    Task<> runStreaming(HttpRequest upstream, std::optional<JudgedChat> chat, CompanionResponseWriter* writer,
                        std::stop_token stop);

    const std::optional<QString> m_ollamaBase;
    const RelayLimits m_limits;
    ConcurrencyLimit m_concurrency;
};
