#pragma once

#include "base/http/CertificateHashes.h"
#include "base/http/HttpError.h"
#include "base/http/HttpRequest.h"

#include <curl/curl.h>

/// libcurl's result as an HttpError. With the transfer, a failed connection is explained in more detail.
HttpError failureOf(CURLcode result, CURL* transfer = nullptr);

/// The certificate that the server has shown; empty when the connection isn't encrypted.
CertificateHashes shownCertificate(CURL* transfer);

/// Why a request must not go out on the connection that was just made for it; nothing when it may.
std::optional<HttpError> objection(const HttpRequest& request, CURL* transfer);
