#pragma once

#include "base/Json.h"
#include "support/HttpServer.h"

#include <QJsonArray>
#include <QRegularExpression>

/// An Ollama server. Its vectors count a text's words, so texts with the same words are similar.
struct ScriptedOllama
{
    HttpServer server;
    QStringList models{QStringLiteral("llama3.2:latest"), QStringLiteral("nomic-embed-text:latest")};
    /// Called with every text that needs a vector. If the result isn't empty, it's sent as the response instead.
    std::function<QByteArray(const QString& text)> vectorReply = [](const QString&) { return QByteArray(); };

    static constexpr char refusal[] = R"({"embedding": []})";
    static constexpr char webPage[] = "<html>Sign in to use this network</html>";

    ScriptedOllama()
    {
        server.answer("/api/tags", [this](const HttpServer::Request&) { return list(); });
        server.answer("/api/embeddings", [this](const HttpServer::Request& request) {
            const QString text = Json::parseObject(request.body).value(u"prompt").toString();
            const QByteArray scriptedVector = vectorReply(text);
            return scriptedVector.isEmpty() ? vectorOf(text) : scriptedVector;
        });
        server.answer("/api/generate", R"({"response": "Go forward ten meters!", "done": true})");
    }

    /// The values of one member in all requests to a path: `sent("/api/generate", u"prompt")`.
    QStringList sent(const QByteArray& path, QStringView member) const
    {
        QStringList values;
        for (const HttpServer::Request& request : server.requests()) {
            if (request.path == path)
                values << Json::parseObject(request.body).value(member).toString();
        }
        return values;
    }

private:
    QByteArray list() const
    {
        QJsonArray entries;
        for (const QString& model : models)
            entries.append(QJsonObject{{QStringLiteral("name"), model}});
        return Json::compact(QJsonObject{{QStringLiteral("models"), entries}});
    }

    /// Each word has its own dimension, in the order of first use.
    QByteArray vectorOf(const QString& text)
    {
        static const QRegularExpression gap(QStringLiteral("\\W+"));
        QList<QByteArray> numbers(256, "0");
        for (const QString& word : text.toLower().split(gap, Qt::SkipEmptyParts)) {
            if (!m_words.contains(word))
                m_words.append(word);
            numbers[m_words.indexOf(word) % numbers.size()] = "1";
        }
        return R"({"embedding": [)" + numbers.join(',') + "]}";
    }

    QStringList m_words;
};
