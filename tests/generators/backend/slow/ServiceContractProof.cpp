/*
 * Checks that the services generated for a framework keep the contract in ServiceContract.h, and
 * that they cope with kills, a lost database, simultaneous requests and changed data models.
 * proveServiceContract sends the lists and then calls the helpers, all against the same service
 * and the same records, so their order matters: pages expects exactly two authors and has to come
 * before the helpers that add more. Lists whose keys depend on the language go through spelled
 * first. The check without a database comes last, since it leaves the service stopped and its .env
 * changed.
 */
#include "codegen/names/Identifier.h"
#include "EachService.h"
#include "generators/backend/Tables.h"
#include "ServiceContract.h"

#include <gmock/gmock.h>
#include <QNetworkInterface>

using namespace Qt::StringLiterals;
using namespace ServiceContract;

namespace {
/// Spells keys, and the fields in error messages, as this language does.
QList<Exchange> spelled(QList<Exchange> exchanges, const CodeGenerationRequest& request)
{
    // Matches either a key between a quote and a quote with a colon, or a text that is a single
    // word starting in lower case, such as the expected error word "unitPrice". "JSON", "Book" and
    // "title is required" stay as they are, and so does "$previous", because $ isn't a letter. The
    // limit of 20 keeps the search from running through a megabyte of letters.
    static const QRegularExpression key(uR"x((?<=")[\p{L}_]{1,20}(?=":)|^\p{Ll}\p{L}*$)x"_s);
    const auto respell = [](QByteArray& bytes) {
        QString text = QString::fromUtf8(bytes);
        // The end of the match is an offset in the text before the replacement. If the new key is
        // longer, the search resumes inside it, but it can't match there again, since no quote
        // precedes that position.
        for (QRegularExpressionMatch match = key.match(text); match.hasMatch();
             match = key.match(text, match.capturedEnd()))
            text.replace(match.capturedStart(), match.capturedLength(), Identifier::snakeCaseKey(match.captured()));
        bytes = text.toUtf8();
    };
    for (Exchange& exchange : exchanges) {
        // The path in `request` isn't respelled, only the JSON and the error words.
        if (traitsOf(request.backendFramework).hasSnakeCaseKeys) {
            respell(exchange.body);
            respell(exchange.expected);
        }
    }
    // The list was taken by value, so the shared constants keep their spelling for the next
    // service.
    return exchanges;
}

void expectOpenToFrontends(const RunningService& service)
{
    // Asks what a browser asks before it sends a PUT with JSON and an access token from a page of
    // this origin.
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
    // A local address isn't enough: the port must be one of those that are allowed.
    EXPECT_EQ(preflight("http://localhost:9999").value("Access-Control-Allow-Origin"), "");
    // Browsers send such a request for any website, without asking the service first.
    const HttpHeaders ofStranger = {{"Origin", "http://stranger.example"}, {"Content-Type", ""}};
    // The author must not be stored either, because afterRestart expects a list with Ada alone.
    EXPECT_GE(await(service.send("POST /api/author", R"({"name": "Eve"})", ofStranger)).status, 400);
}

/// Expects a book in a response to match its description in the API's documentation.
void expectToDescribeBooks(const ServiceUnderTest& target)
{
    const QByteArray path = traitsOf(target.request.backendFramework).openApiPath.toUtf8();
    const QJsonValue api = Json::parse(await(target.service.send("GET " + path)).body);
    const QJsonObject book = target.service.expect({{"GET /api/book/1", {}, 200, "{}"}}).toObject();
    // Follows a reference such as "#/components/schemas/Book" by its last part, "Book". It follows
    // one reference, not a chain of them, and returns a schema without a reference unchanged.
    const auto resolved = [&](const QJsonValue& schema) {
        const QString reference = schema[u"$ref"].toString();
        return reference.isEmpty() ? schema : api[u"components"][u"schemas"][reference.section(u'/', -1)];
    };
    // The documented paths may or may not include the /api prefix.
    const QString route = api[u"paths"][u"/book/{id}"].isObject() ? u"/book/{id}"_s : u"/api/book/{id}"_s;
    const QJsonValue answer =
        api[u"paths"][route][u"get"][u"responses"][u"200"][u"content"][u"application/json"][u"schema"];
    // The response wraps the book in `data`, and both the wrapper and the book can be references,
    // so each is resolved.
    const QJsonValue record = resolved(resolved(answer)[u"properties"][u"data"]);
    // QJsonObject sorts its keys, so this compares the two sets whatever their order: a field that
    // is undocumented fails, and so does a documented one that is missing.
    EXPECT_EQ(record[u"properties"].toObject().keys(), book.keys());
    for (auto value = book.begin(); value != book.end(); ++value) {
        // Some versions of FastAPI only say that it may be missing.
        EXPECT_TRUE(!value->isNull() || record[u"properties"][value.key()][u"nullable"].toBool() ||
                    !record[u"required"].toArray().contains(value.key()))
            << value.key().toStdString() << " is null";
    }
}

/// For programs that read JSON, 12 and 12.0 are the same, but not for people.
void expectWholeNumbersAndOnlyUtf8(const ServiceUnderTest& target)
{
    // The raw text is searched, since parsing would make 12.0 equal to 12. The comma after the
    // number rules out "12.0", and requires that another key follows.
    const QByteArray key = jsonKey(u"unitPrice"_s, target.request).toUtf8();
    EXPECT_THAT(await(target.service.send("PUT /api/book/1", "{\"" + key + "\": 12}")).body.toStdString(),
                testing::ContainsRegex((key + "\": ?12,").toStdString()));
    // The byte FC is "ü" in Latin-1, but isn't valid in UTF-8. The escape ends before the "l",
    // which is no hexadecimal digit.
    EXPECT_EQ(await(target.service.send("POST /api/author", "{\"name\": \"M\xfcller\"}")).status, 400);
}

void expectToHandleConcurrentRequests(const RunningService& service)
{
    // All requests are created before the first is awaited, so that they can overlap. The other
    // helpers with a list of writes do the same.
    std::vector<Task<HttpResponse>> writes;
    for (int number = 0; number < 60; ++number)
        writes.push_back(service.send("POST /api/author", R"({"name": "One of many", "favorites": [1, 1]})"));
    for (Task<HttpResponse>& write : writes)
        EXPECT_EQ(await(std::move(write)).status, 201);
}

/// Several people tick a book for the same author at the same time.
void expectToKeepConcurrentListChanges(const RunningService& service)
{
    std::vector<std::string> ids;
    for (int number = 0; number < 20; ++number) {
        const QJsonValue book = service.expect({{"POST /api/book", R"({"title": "Ticked", "author": 1})", 201, "{}"}});
        ids.push_back(std::to_string(book[u"id"].toInteger()));
    }
    // Starts from an empty list, so that the $previous in each of the following requests is true
    // when they are sent.
    service.expect({{"PUT /api/author/1", R"({"favorites": []})", 200, "{}"}});
    std::vector<Task<HttpResponse>> writes;
    for (const std::string& id : ids) {
        // Each request names only its own book. If the service stored the lists as they are, the
        // last one would win and 19 books would be lost. Applying the differences keeps all 20.
        const std::string ticked = R"({"favorites": [)" + id + R"(], "$previous": {"favorites": []}})";
        writes.push_back(service.send("PUT /api/author/1", QByteArray::fromStdString(ticked)));
    }
    for (Task<HttpResponse>& write : writes)
        EXPECT_EQ(await(std::move(write)).status, 200);
    std::vector<std::string> stored;
    for (const QJsonValue& id : service.expect({{"GET /api/author/1", {}, 200, "{}"}})[u"favorites"].toArray())
        stored.push_back(std::to_string(id.toInteger()));
    // The order depends on which request came first, so only the content is compared.
    EXPECT_THAT(stored, testing::UnorderedElementsAreArray(ids));
    // Later checks expect favorites [1] for this author again.
    service.expect({{"PUT /api/author/1", R"({"favorites": [1]})", 200, "{}"}});
}

/// Each request locks both the author and the book, but not in the same order.
void expectNoDeadlocks(const RunningService& service)
{
    std::vector<Task<HttpResponse>> writes;
    for (int number = 0; number < 100; ++number) {
        // The numbers 0 to 3 give the authors 1, 1, 2, 2, and the even ones change the author
        // while the odd ones change the book. So book 1 is moved back and forth between both
        // authors from both sides.
        const QByteArray author = QByteArray::number(1 + number / 2 % 2);
        writes.push_back(number % 2 ? service.send("PUT /api/book/1", R"({"author": )" + author + "}")
                                    : service.send("PUT /api/author/" + author, R"({"books": [1]})"));
    }
    for (Task<HttpResponse>& write : writes)
        EXPECT_EQ(await(std::move(write)).status, 200);
}

void expectToKeepRecordsAfterACrash(RunningService& service)
{
    std::vector<Task<HttpResponse>> writes;
    for (int number = 0; number < 40; ++number)
        writes.push_back(service.send("POST /api/author", R"({"name": ")" + megabyte.first(100'000) + "\"}"));
    QSet<qint64> ids;
    for (size_t number = 0; number < writes.size(); ++number) {
        // By now, the writes 0 to 4 have been answered. The others may be finished, under way or
        // not yet begun when the process dies.
        if (number == 5)
            service.kill();
        try {
            const qint64 id = Json::parse(await(std::move(writes[number])).body)[u"data"][u"id"].toInteger();
            EXPECT_FALSE(ids.contains(id));
            ids << id;
        } catch (const HttpError&) {
            // A write may fail without an answer only if it was awaited after the kill.
            EXPECT_GE(number, 5u);
        }
    }
    service.start();
    // An ID in a response is a promise that the record is stored, so each of them must be found.
    // Writes without an answer may have been stored or not.
    for (const qint64 id : std::as_const(ids))
        service.expect({{"GET /api/author/" + QByteArray::number(id), {}, 200, "{}"}});
}

void expectToReconnect(RunningService& service, DatabaseServer& database)
{
    database.stop();
    service.expect({{"POST /api/author", R"({"name": "Nobody"})", 500, "couldn't complete"}});
    database.start();
    // The service isn't restarted, so it has to find the database again by itself. It may take
    // several attempts until the new connection works.
    EXPECT_TRUE(waitUntil([&] { return await(service.send("GET /api/book")).status == 200; }));
}

/// Generates a service with these authors and books into the same folder.
void expectWith(const QList<EntityDefinition>& entities, const ServiceUnderTest& target,
                const QList<Exchange>& exchanges)
{
    // The process must not run while the files in its folder are replaced.
    target.service.kill();
    BackendJob job;
    job.request = target.request;
    job.request.approvedEntities = entities;
    // On failure, this leaves only expectWith, with the service still stopped. The caller
    // continues, and its requests fail as well.
    ASSERT_EQ(job.generate().buildValidated, true) << job.log();
    target.service.start();
    target.service.expect(spelled(exchanges, target.request));
}

void expectToKeepRecordsWhenTheirFieldsChange(const ServiceUnderTest& target)
{
    QList<EntityDefinition> entities = target.request.approvedEntities;
    QList<EntityDefinition> earlier = entities;
    earlier.first().fields.removeLast(); // removes the favorites
    // The book loses its author and isRead, and its title becomes optional. That's why an empty
    // title and null, which beforeRestart expects to be refused, are accepted below.
    earlier.last().fields = {{.name = u"title"_s, .isRequired = false},
                             {u"unitPrice"_s, {FieldType::Kind::number}, false}};
    expectWith(earlier, target,
               {{"PUT /api/book/1", R"({"title": ""})", 200, R"({"title": "", "unitPrice": 9.5})"},
                {"PUT /api/book/1", R"({"title": null})", 200, R"({"title": null})"}});
    // The favorites still refer to book 1 in the database, although the model no longer has that
    // field.
    if (traitsOf(target.request.databaseType).isSql)
        target.service.expect({{"DELETE /api/book/1", {}, 409, "in a field that has been removed"}});
    const QJsonValue book = target.service.expect(
        spelled({{"POST /api/book", R"({"unitPrice": 12.5})", 201, R"({"title": null})"}}, target.request));
    // Other helpers have added books before, so the ID is taken from the response. As books have
    // no author in this model, both authors may list the same one.
    const QByteArray id = QByteArray::number(book[u"id"].toInt());
    const QByteArray books = "{\"books\": [" + id + "]}";
    target.service.expect({{"PUT /api/author/1", books, 200, books}, {"PUT /api/author/2", books, 200, books}});

    // Brings back the full model with three more fields: one with a letter outside ASCII, a date,
    // and a reference from the book to its own type.
    entities.last().fields << FieldDefinition{u"letzteÄnderung"_s}
                           << FieldDefinition{u"bought"_s, {FieldType::Kind::date}}
                           << FieldDefinition{u"sequel"_s, {FieldType::Kind::entity, u"Book"_s}};
    // Values from before the first change must reappear, such as favorites [1] and author 2 of
    // book 1. Titles that were null are now "", as a title is required again, and the new fields
    // are "" for text and null for the date and the reference.
    expectWith(entities, target,
               {{"GET /api/author/1", {}, 200, R"({"favorites": [1]})"},
                {"GET /api/book/" + id, {}, 200, R"({"title": "", "author": 1, "unitPrice": 12.5, "sequel": null})"},
                {"GET /api/book/1", {}, 200, R"({"title": "", "author": 2, "letzteÄnderung": "", "bought": null})"}});
    target.service.expect({{"DELETE /api/book/" + id, {}, 200, "null"}});
    // Checked a second time because book 1 now contains null, which the documentation has to
    // allow.
    expectToDescribeBooks(target);
    target.service.expect(spelled({{"PUT /api/book/1", R"({"letzteÄnderung": "Juli", "sequel": 1})", 200,
                                    R"({"letzteÄnderung": "Juli", "sequel": 1})"}},
                                  target.request));
}

void expectAShortErrorWithoutADatabase(const ServiceUnderTest& target)
{
    target.service.kill();
    const QByteArray port = ':' + QByteArray::number(target.database->port()) + '/';
    // Nothing is expected to listen on port 9, so the connection is refused. The colon and the
    // slash make sure that only a port in a URL is replaced, and not the same digits elsewhere.
    writeFile(target.path(u".env"_s), readFile(target.path(u".env"_s)).replace(port, ":9/"));
    EXPECT_FALSE(target.service.tryToStart());
    // The message must fit in one line that names the cause. Only "exit status 1" or lines with a
    // bracket may follow, so a stack trace would fail.
    EXPECT_THAT(
        target.service.output(),
        testing::ContainsRegex("(^|\n)The server couldn't start: [^\n]*(refused|REFUSED)[^\n]*\n"
                               "(exit status 1\n|[^\n]*\\[[^\n]*\n?)*$")); // the last line comes from Go or Maven
    EXPECT_THAT(target.service.output(), testing::Not(testing::HasSubstr("w@rd")));
}
} // namespace

void proveServiceContract(BackendFramework framework, const QList<DatabaseType>& databases)
{
    withEachService(framework, databases, BackendJob().request, [](const ServiceUnderTest& target) {
        RunningService& service = target.service;
        const BackendTraits& backend = traitsOf(target.request.backendFramework);
        service.expect(spelled(beforeRestart, target.request));
        expectOpenToFrontends(service);
        const bool hasBothAddresses = backend.framework != BackendFramework::java;
        // Without IPv6 on this computer, the request couldn't reach any service.
        if (hasBothAddresses && QNetworkInterface::allAddresses().contains(QHostAddress::LocalHostIPv6))
            EXPECT_EQ(await(service.send("GET /api/author", {}, {}, u"[::1]"_s)).status, 200);
        const QJsonValue book = Json::parse(await(service.send("GET /api/book/1")).body)[u"data"];
        EXPECT_EQ(book.toObject().size(), 7) << "ID, four fields, and two timestamps";
        for (const QString& stamp : {u"createdAt"_s, u"updatedAt"_s}) {
            // MatchesRegex compares the whole text, so fractions of a second or an offset instead
            // of Z would fail.
            EXPECT_THAT(
                book[backend.hasSnakeCaseKeys ? Identifier::snakeCaseKey(stamp) : stamp].toString().toStdString(),
                testing::MatchesRegex("20..-..-..T..:..:..Z"));
        }
        EXPECT_EQ(await(service.send("GET " + backend.swaggerPath.toUtf8())).status, 200);
        expectToDescribeBooks(target);
        EXPECT_EQ(await(service.send("HEAD /api/book/1")).status, 200);

        service.kill();
        service.start();
        service.expect(spelled(afterRestart, target.request));
        service.expect(spelled(otherSide, target.request));
        // Needs no respelling, since its keys are single words in lower case.
        service.expect(pages);
        expectToKeepConcurrentListChanges(service);
        // Relies on the favorites [1] that the previous check restored, and on the price of 9.5
        // from beforeRestart, so it must run before the price is set to 12.
        expectToKeepRecordsWhenTheirFieldsChange(target);
        expectWholeNumbersAndOnlyUtf8(target);
        expectToHandleConcurrentRequests(service);
        expectNoDeadlocks(service);
        expectToKeepRecordsAfterACrash(service);
        // There is no server to stop if the service works without one.
        if (target.database) {
            expectToReconnect(service, *target.database);
            expectAShortErrorWithoutADatabase(target);
        }
    });
}
