#pragma once

#include "base/http/Http.h"

#include <QJsonObject>

/// Requests to the Ollama server at an address; an empty one is this machine's. Failures, also an answer with an error
/// status, are thrown as AIServiceErrors.
namespace OllamaServer {
/// Ready for `open` and `fetch`. With a body it is a POST.
HttpRequest request(const QString& baseURL, const QString& path, const QJsonObject& body = {});

/// The model is the one that an error is about.
Task<HttpReply> open(HttpRequest request, QString model, std::stop_token stop);
Task<QJsonObject> fetch(HttpRequest request, QString model, std::stop_token stop);

/// In the server's order.
Task<QStringList> installedModels(QString baseURL, std::stop_token stop = {});
/// The installed models that write texts, for lists to choose from.
Task<QStringList> writingModels(QString baseURL, std::stop_token stop = {});

/// The vector that an embedding model gives for a text; never an empty one.
Task<std::vector<double>> embedding(QString baseURL, QString model, QString text, std::stop_token stop = {});
} // namespace OllamaServer
