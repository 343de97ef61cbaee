#pragma once

#include "companion/http/CompanionHTTPRequest.h"
#include "companion/http/CompanionHTTPResponse.h"

/// The handlers of the routes under /ext/. docs/companion.md describes them for the authors of extensions.
namespace CompanionExtensionAPI {
/// Pairs a program of this user on this machine without a code.
Task<CompanionHTTPResponse> registerEditor(CompanionHTTPRequest request, std::stop_token stop);
/// The providers, and which of them is chosen.
Task<CompanionHTTPResponse> info(CompanionHTTPRequest request, std::stop_token stop);
/// Chooses a provider for the whole program, then answers like `info`.
Task<CompanionHTTPResponse> setProvider(CompanionHTTPRequest request, std::stop_token stop);
/// The user's enabled voice commands, as a package.
Task<CompanionHTTPResponse> commands(CompanionHTTPRequest request, std::stop_token stop);
/// Streams the model's answer to a prompt.
Task<CompanionHTTPResponse> complete(CompanionHTTPRequest request, std::stop_token stop);
/// Waits for the next dictation into the editor.
Task<CompanionHTTPResponse> voicePoll(CompanionHTTPRequest request, std::stop_token stop);
} // namespace CompanionExtensionAPI
