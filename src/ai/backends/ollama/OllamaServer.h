#pragma once

#include "base/http/Http.h"

#include <QJsonObject>

/// Requests to the Ollama server at an address. An empty address means this computer. Failures, including responses
/// with an error status, are thrown as AIServiceErrors.
namespace OllamaServer {
/// Creates a request for `open` or `fetch`. If there's a body, it's a POST request.
HttpRequest request(const QString& baseURL, const QString& path, const QJsonObject& body = {});

/// Error messages name this model.
Task<HttpReply> open(HttpRequest request, QString model, std::stop_token stop);
Task<QJsonObject> fetch(HttpRequest request, QString model, std::stop_token stop);

/// Lists the models in the server's order.
Task<QStringList> installedModels(QString baseURL, std::stop_token stop = {}, std::chrono::milliseconds limit = 5s);
/// Lists the installed models that can write text, for the user to choose from.
Task<QStringList> textModels(QString baseURL, std::stop_token stop = {});

/// Returns an embedding model's vector for the text, and never an empty one.
Task<std::vector<double>> embedding(QString baseURL, QString model, QString text, std::stop_token stop = {});
} // namespace OllamaServer
