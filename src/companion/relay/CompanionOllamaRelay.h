#pragma once

#include "base/http/HttpRequest.h"
#include "companion/http/CompanionHTTPRequest.h"
#include "companion/http/CompanionHTTPResponse.h"
#include "companion/relay/JudgedChat.h"
#include "companion/relay/Places.h"

/// Silence and total count from the moment a request goes out to Ollama.
struct RelayLimits
{
    std::chrono::milliseconds listSilence = 120s;
    std::chrono::milliseconds answerSilence = 300s; ///< an answer that isn't streamed is silent until it is complete
    std::chrono::milliseconds total = 600s;
    /// Added to both for an answer: without a graphics card Ollama reads a long prompt for so long.
    std::chrono::milliseconds readingOfAByte = 20ms;
    std::chrono::milliseconds judge = 90s; ///< devices wait 120 s for a frame
    int places = 4;
};

/// Forwards a paired device's request to this machine's Ollama. The body is never changed, and a device that goes ends
/// its request.
class CompanionOllamaRelay
{
public:
    /// At Ollama's usual address, whatever the settings say: they may name a server that isn't the user's to share.
    static CompanionOllamaRelay& shared();

    explicit CompanionOllamaRelay(QString ollamaBase, RelayLimits limits = {});

    /// Ollama's status and body, or 502.
    Task<CompanionHTTPResponse> relayBuffered(CompanionHTTPRequest request, std::stop_token stop);
    /// Status 200 before Ollama is asked, then its lines as they come. A failure is the last line.
    Task<CompanionHTTPResponse> relayStreaming(CompanionHTTPRequest request, std::stop_token stop);
    /// `relayStreaming`, judged when the settings ask for that and the device doesn't decline it.
    Task<CompanionHTTPResponse> relayChat(CompanionHTTPRequest request, std::stop_token stop);

private:
    HttpRequest buildUpstream(const CompanionHTTPRequest& request, std::chrono::milliseconds silence,
                              std::chrono::milliseconds reading = 0ms) const;
    CompanionHTTPResponse streamed(const CompanionHTTPRequest& request, std::optional<JudgedChat> chat);
    Task<> runStreaming(HttpRequest upstream, std::optional<JudgedChat> chat, CompanionResponseWriter* writer,
                        std::stop_token stop);

    const QString m_ollamaBase;
    const RelayLimits m_limits;
    Places m_places;
};
