#pragma once

#include "companion/http/CompanionHTTPRequest.h"
#include "companion/http/CompanionHTTPResponse.h"

/// The handlers of the routes under /ext/. docs/companion.md describes the API for authors of extensions.
namespace CompanionExtensionAPI {
/// Pairs a program that this user runs on this computer. No pairing code is needed.
Task<CompanionHTTPResponse> registerEditor(CompanionHTTPRequest request, std::stop_token stop);
/// Lists the providers, and says which one is selected.
Task<CompanionHTTPResponse> info(CompanionHTTPRequest request, std::stop_token stop);
/// Selects a provider for all of Quorin, then answers like `info`.
Task<CompanionHTTPResponse> setProvider(CompanionHTTPRequest request, std::stop_token stop);
/// Returns the user's enabled voice commands as a package.
Task<CompanionHTTPResponse> commands(CompanionHTTPRequest request, std::stop_token stop);
/// Streams the model's answer to a prompt.
Task<CompanionHTTPResponse> complete(CompanionHTTPRequest request, std::stop_token stop);
/// Waits for the next text that is dictated into the editor.
Task<CompanionHTTPResponse> voicePoll(CompanionHTTPRequest request, std::stop_token stop);
} // namespace CompanionExtensionAPI
