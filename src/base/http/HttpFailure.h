#pragma once

#include "base/http/CertificateHashes.h"
#include "base/http/HttpError.h"
#include "base/http/HttpRequest.h"

#include <curl/curl.h>

/// Converts libcurl's result to an HttpError. If the transfer is given, the error says more about a failed connection.
HttpError failureOf(CURLcode result, CURL* transfer = nullptr);

/// The server's certificate. Empty if the connection isn't encrypted.
CertificateHashes presentedCertificate(CURL* transfer);

/// Called when the connection is ready, but before anything is sent. Returns the reason why this request must not be
/// sent, or nothing if it may.
std::optional<HttpError> objection(const HttpRequest& request, CURL* transfer);
