/*
 * Runs a fixed conversation with each generated service and checks that its records outlast kills
 * and an interrupted database. The test sends beforeRestart, kills and restarts the process, and
 * sends afterRestart, which expects exactly the records that the first list left.
 * RunningService::expect does the comparing, after spelled has adapted the keys to the language.
 * The helpers that follow add authors, stop the database or change .env, so they come after the
 * lists, and the one that changes .env comes last.
 */
#include "EachService.h"
#include "generators/backend/Spelling.h"

#include <gmock/gmock.h>
#include <QNetworkInterface>

using namespace Qt::StringLiterals;

namespace {
/// With the keys, and the fields that errors name, as the language spells them.
QList<Exchange> spelled(QList<Exchange> exchanges, const CodeGenerationRequest& request)
{
    // The first half finds keys in JSON by the quote before them and the quote and colon after
    // them. The second finds an expected error word that stands alone, such as "unitPrice", but
    // not "Book" or "not found". At most 20 letters are tried, so a megabyte of text after a quote
    // is given up quickly.
    static const QRegularExpression key(uR"x((?<=")[\p{L}_]{1,20}(?=":)|^\p{Ll}\p{L}*$)x"_s);
    const auto respell = [](QByteArray& bytes) {
        QString text = QString::fromUtf8(bytes);
        // The search continues from an offset in the old text, which can lie inside a key that has
        // grown. Nothing matches there, because a key must directly follow a quote.
        for (QRegularExpressionMatch match = key.match(text); match.hasMatch();
             match = key.match(text, match.capturedEnd()))
            text.replace(match.capturedStart(), match.capturedLength(), Spelling::snakeCaseKey(match.captured()));
        bytes = text.toUtf8();
    };
    for (Exchange& exchange : exchanges) {
        // Paths aren't respelled, and services whose keys aren't in snake case get the lists
        // unchanged.
        if (traitsOf(request.backendFramework).hasSnakeCaseKeys) {
            respell(exchange.body);
            respell(exchange.expected);
        }
    }
    return exchanges;
}

// Must stay above the lists, because constants in a file are initialized from top to bottom and
// both lists copy it.
const QByteArray megabyte(1 << 20, 'x');

// IDs are given from 1, whatever ID the client sends: 7 and 5 are ignored. The list ends with
// author 1, whose favorites are [1], and with the books 1 and 3. The order of the last requests
// matters: book 2 can't be deleted while it is a favorite, so the favorites are reduced first.
// Times are converted to UTC, so 10:30 at +02:00 is expected as 08:30.
const QList<Exchange> beforeRestart = {
    {"GET /api/author", {}, 200, "[]"},
    {"POST /api/author", R"({"name": "Ada", "born": "1815-12-10", "id": 7, "createdAt": "never"})", 201,
     R"({"id": 1, "name": "Ada", "born": "1815-12-10T00:00:00", "favorites": []})"},
    {"POST /api/book", R"({"title": "Größe'); DROP TABLE book;--", "author": 1, "unitPrice": 9.99, "isRead": false})",
     201, R"({"id": 1, "title": "Größe'); DROP TABLE book;--", "author": 1, "unitPrice": 9.99, "isRead": false})"},
    {"POST /api/book", R"({"title": "007 🕵", "author": 1, "isRead": null})", 201,
     R"({"id": 2, "title": "007 🕵", "unitPrice": null, "isRead": null})"},
    {"GET /api/book", {}, 200, R"([{"unitPrice": 9.99, "isRead": false}, {"title": "007 🕵", "isRead": null}])"},
    {"POST /api/book", R"({"author": 1, "title": ")" + megabyte + "\"}", 201, R"({"id": 3})"},
    // PUT changes only what it carries
    {"PUT /api/author/1", R"({"favorites": [2, 1], "id": 5})", 200, R"({"id": 1, "name": "Ada", "favorites": [2, 1]})"},
    {"PUT /api/author/1", R"({"born": "2024-12-12T10:30:00.000+02:00"})", 200,
     R"({"born": "2024-12-12T08:30:00", "favorites": [2, 1]})"},
    {"PUT /api/book/1", R"({"isRead": true, "unitPrice": null})", 200,
     R"({"author": 1, "isRead": true, "unitPrice": null})"},
    // What is wrong is said, and changes nothing
    {"POST /api/book", "{no json", 400, "JSON"},
    {"POST /api/book", "[]", 400, "object"},
    {"POST /api/book", R"({"author": 1})", 400, "title"},
    {"POST /api/book", R"({"title": 5, "author": 1})", 400, "title"},
    {"POST /api/book", R"({"title": "a", "author": 9})", 400, "author"},
    {"PUT /api/book/1", R"({"title": null})", 400, "title"},
    {"PUT /api/book/1", R"({"unitPrice": "much"})", 400, "unitPrice"},
    {"PUT /api/author/1", R"({"born": "2024-02-30"})", 400, "born"},
    {"PUT /api/author/1", R"({"name": "Eve", "favorites": [1, 9]})", 400, "favorites"},
    {"PUT /api/author/1", R"({"born": "9999-12-31T23:00:00-02:00"})", 400, "born"},
    {"PUT /api/author/1", R"({"name": "\u0000"})", 400, "name"},
    {"PUT /api/book/1", R"({"author": 99999999999})", 400, "author"},
    {"GET /api/book/99999999999", {}, 404, "not found"},
    {"GET /api/book/one", {}, 400, "id"},
    {"GET /api/book/9", {}, 404, "not found"},
    {"PUT /api/book/9", "{}", 404, "not found"},
    {"DELETE /api/book/9", {}, 404, "not found"},
    {"GET /api/nothing", {}, 404, "nothing"},
    {"DELETE /api/author/1", {}, 409, "Book"},
    {"DELETE /api/book/2", {}, 409, "Author"},
    {"PUT /api/author/1", R"({"favorites": [1]})", 200, R"({"favorites": [1]})"},
    {"DELETE /api/book/2", {}, 200, "null"},
};

// The name "Ada" shows that the refused change to "Eve" wasn't stored in part, and a list with one
// author shows that nothing else was added. Book 3 is deleted while it has the highest ID, so a
// service that takes the highest remaining ID plus one would give 3 again and fail the GET.
const QList<Exchange> afterRestart = {
    {"GET /api/author", {}, 200, R"([{"id": 1, "name": "Ada", "born": "2024-12-12T08:30:00", "favorites": [1]}])"},
    {"GET /api/book", {}, 200, R"([{"id": 1, "isRead": true}, {"id": 3, "title": ")" + megabyte + "\"}]"},
    {"DELETE /api/book/3", {}, 200, "null"},
    {"POST /api/book", R"({"title": "No id is given twice", "author": 1})", 201, "{}"},
    {"GET /api/book/3", {}, 404, "not found"},
    {"POST /api/author", R"({"name": "Bo", "favorites": [1, 1]})", 201, R"({"id": 2, "favorites": [1, 1]})"},
    {"GET /api/author/2", {}, 200, R"({"born": null, "favorites": [1, 1]})"},
};

void expectOpenToFrontends(const RunningService& service)
{
    // Browsers ask this before a PUT with these headers from another origin, and send the PUT only
    // if the response allows it.
    const auto preflight = [&](const QByteArray& origin) {
        return await(service.send("OPTIONS /api/book/1", {},
                                  {{"Origin", origin},
                                   {"Access-Control-Request-Method", "PUT"},
                                   {"Access-Control-Request-Headers", "authorization,content-type"}}))
            .headers;
    };
    for (const char* origin :
         {"http://localhost:5173", "http://localhost:3000", "http://localhost:4200", "http://127.0.0.1:5173"}) {
        EXPECT_EQ(preflight(origin).value("Access-Control-Allow-Origin"), origin);
        EXPECT_TRUE(preflight(origin).value("Access-Control-Allow-Headers").toLower().contains("authorization"));
    }
    // The port is part of an origin, so an unknown port on the same host must get no permission.
    EXPECT_EQ(preflight("http://localhost:9999").value("Access-Control-Allow-Origin"), "");
    // Checks that the service listens on IPv6 too, but only on computers that have this address.
    if (QNetworkInterface::allAddresses().contains(QHostAddress::LocalHostIPv6))
        EXPECT_EQ(await(service.send("GET /api/author", {}, {}, u"[::1]"_s)).status, 200);
}

// Sends 40 names of 100,000 bytes and kills the process in the middle. Whatever was answered with
// an ID must still be there after the restart, while requests without an answer may be lost.
void expectToKeepWhatItConfirmsWhenKilled(RunningService& service)
{
    std::vector<Task<HttpResponse>> writes;
    for (int number = 0; number < 40; ++number)
        writes.push_back(service.send("POST /api/author", R"({"name": ")" + megabyte.first(100'000) + "\"}"));
    QSet<qint64> ids;
    for (size_t number = 0; number < writes.size(); ++number) {
        // The first five answers have been read, so at least these IDs are checked later.
        if (number == 5)
            service.kill();
        try {
            const qint64 id = Json::parse(await(std::move(writes[number])).body)[u"data"][u"id"].toInteger();
            EXPECT_FALSE(ids.contains(id));
            ids << id;
        } catch (const HttpError&) {
            // A broken connection is fine after the kill, but not before it.
            EXPECT_GE(number, 5u);
        }
    }
    service.start();
    for (const qint64 id : std::as_const(ids))
        service.expect({{"GET /api/author/" + QByteArray::number(id), {}, 200, "{}"}});
}

void expectToOutliveItsDatabase(RunningService& service, DatabaseServer& database)
{
    database.stop();
    service.expect({{"POST /api/author", R"({"name": "Nobody"})", 500, "could not complete"}});
    database.start();
    // The same process must recover once the database is back, which can take a few attempts.
    EXPECT_TRUE(waitUntil([&] { return await(service.send("GET /api/book")).status == 200; }));
}

// Leaves the service stopped and its .env pointing to the wrong port, so nothing that needs the
// service can follow.
void expectOneLineWithoutItsDatabase(const ServiceUnderTest& made)
{
    made.service.kill();
    const QByteArray port = ':' + QByteArray::number(made.database->port()) + '/';
    // Replaces the port along with the colon and slash around it, so that equal digits elsewhere
    // in the file stay.
    writeFile(made.path(u".env"_s), readFile(made.path(u".env"_s)).replace(port, ":9/"));
    EXPECT_FALSE(made.service.tryToStart());
    // The line with the cause must be the last of the output, so neither a stack trace nor a hint
    // may follow it.
    EXPECT_THAT(made.service.output(),
                testing::ContainsRegex("(^|\n)The service could not start: [^\n]*(refused|REFUSED)[^\n]*\n$"));
    EXPECT_THAT(made.service.output(), testing::Not(testing::HasSubstr("w@rd")));
}
} // namespace

TEST(ServiceContractTest, AnswersEveryRequestAndRemembers)
{
    withEachService(BackendJob().request, [](const ServiceUnderTest& made) {
        RunningService& service = made.service;
        const BackendTraits& backend = traitsOf(made.request.backendFramework);
        service.expect(spelled(beforeRestart, made.request));
        expectOpenToFrontends(service);
        const QJsonValue book = Json::parse(await(service.send("GET /api/book/1")).body)[u"data"];
        EXPECT_EQ(book.toObject().size(), 7) << "id, four fields and two time stamps";
        for (const QString& stamp : {u"createdAt"_s, u"updatedAt"_s}) {
            // The whole text has to match, so there may be neither fractions of a second nor a
            // time zone at the end.
            EXPECT_THAT(book[backend.hasSnakeCaseKeys ? Spelling::snakeCaseKey(stamp) : stamp].toString().toStdString(),
                        testing::MatchesRegex("20..-..-..T..:..:.."));
        }
        EXPECT_EQ(await(service.send("GET " + backend.swaggerPath.toUtf8())).status, 200);
        // Searching for this part of the path works whether or not the documentation includes the
        // /api prefix.
        EXPECT_TRUE(await(service.send("GET " + backend.openApiPath.toUtf8())).body.contains("/book/{id}"));

        // The process gets no chance to write anything while it ends, so whatever it only kept in
        // memory is lost.
        service.kill();
        service.start();
        service.expect(spelled(afterRestart, made.request));
        expectToKeepWhatItConfirmsWhenKilled(service);
        // Some services have no database server, and then there is nothing to interrupt.
        if (made.database) {
            expectToOutliveItsDatabase(service, *made.database);
            expectOneLineWithoutItsDatabase(made);
        }
    });
}
