#pragma once

#include "base/http/Http.h"
#include "base/Json.h"
#include "generators/backend/Backends.h"
#include "ListeningProcess.h"

/// A request to a service, and the expected response.
struct Exchange
{
    QByteArray request; ///< "POST /api/book"
    QByteArray body;
    int status;
    /// If the request succeeds, this is `data` in JSON, whose objects may have more keys. If it fails, these are words
    /// in the error message.
    QByteArray expected;
    int total = -1; ///< beside `data` if the response is a page, otherwise -1
};

/// A generated service that was started with the command from its README.
class RunningService : public ListeningProcess
{
public:
    explicit RunningService(const CodeGenerationRequest& request)
        : ListeningProcess(commandFor(request), traitsOf(request.backendFramework).port)
    {
        start();
    }
    ~RunningService()
    {
        if (testing::Test::HasFailure())
            std::cout << output().substr(0, 4000);
    }

    Task<HttpResponse> send(const QByteArray& request, const QByteArray& body = {},
                            const HttpHeaders& headers = {{"Content-Type", "application/json"}},
                            const QString& host = QStringLiteral("127.0.0.1")) const
    {
        const QByteArrayList words = request.split(' ');
        const QString url = QStringLiteral("http://%1:%2").arg(host).arg(port()) + QString::fromUtf8(words[1]);
        return Http::fetch({.method = words[0], .url = url, .headers = headers, .body = body});
    }

    /// Uses this access token, if there is one. Returns the `data` of the last response.
    QJsonValue expect(const QList<Exchange>& exchanges, const QByteArray& token = {}) const
    {
        HttpHeaders headers = {{"Content-Type", "application/json"}};
        if (!token.isEmpty())
            headers = {{"Content-Type", "application/json"}, {"Authorization", "Bearer " + token}};
        QJsonValue data;
        for (const auto& [request, body, status, expected, total] : exchanges) {
            const QByteArray sent = request + ' ' + body.left(200) + " -> ";
            HttpResponse response;
            try {
                response = await(send(request, body, headers));
            } catch (const HttpError& error) {
                ADD_FAILURE() << sent.toStdString() << error.what();
                break;
            }
            SCOPED_TRACE((sent + response.body.left(500)).toStdString());
            EXPECT_EQ(response.status, status);
            const QJsonObject answer = Json::parseObject(response.body);
            EXPECT_EQ(answer[u"success"], status < 400);
            EXPECT_EQ(answer[u"total"].toInt(-1), total);
            if (status < 400) {
                EXPECT_TRUE(matches(answer[u"data"], Json::parse(expected)));
            } else {
                EXPECT_TRUE(answer[u"message"].toString().contains(QString::fromUtf8(expected)));
                EXPECT_TRUE(answer[u"error"].isString());
            }
            data = answer[u"data"];
        }
        return data;
    }

private:
    static bool matches(const QJsonValue& value, const QJsonValue& expected)
    {
        if (expected.isArray())
            return value.isArray() && std::ranges::equal(value.toArray(), expected.toArray(), matches);
        if (!expected.isObject())
            return value == expected;
        return std::ranges::all_of(expected.toObject().keys(),
                                   [&](const QString& key) { return matches(value[key], expected[key]); });
    }

    static ProcessCommand commandFor(const CodeGenerationRequest& request)
    {
        ProcessCommand command = ProcessCommand::shell(QStringLiteral("[ ! -d venv ] || source venv/bin/activate; ") +
                                                       traitsOf(request.backendFramework).runCommand.toString());
        command.folder = request.outputPath;
        return command;
    }
};
