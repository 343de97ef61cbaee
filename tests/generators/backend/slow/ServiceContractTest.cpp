#include "../BackendJob.h"
#include "RunningService.h"
#include "support/NpmPackages.h"

#include <gmock/gmock.h>
#include <QNetworkInterface>

using namespace Qt::StringLiterals;

namespace {
/// Every backend keeps the contract of docs/backends.md.
const struct Backend
{
    const char* name;
    BackendFramework framework;
    DatabaseType database;
    void (*prepare)(const QString& folder); ///< lets its installation work offline
} backends[] = {
    {"Node.js over SQLite", BackendFramework::nodeJS, DatabaseType::sqlite,
     [](const QString& folder) { NpmPackages(u"tests/generators/backend/slow/node"_s).pinIn(folder); }},
};

/// Has each backend made for the job, installed and started, and hands it to the test.
void withEachService(const std::function<void(RunningService&, BackendJob&)>& test, const QString& outline = {})
{
    for (const Backend& backend : backends) {
        SCOPED_TRACE(backend.name);
        BackendJob job;
        job.request.appName = u"Bob's `Café` ${x}"_s;
        job.request.backendFramework = backend.framework;
        job.request.databaseType = backend.database;
        if (!outline.isEmpty())
            job.request.approvedEntities = EntityDefinition::parseFromText(u"DATA MODELS:\n"_s + outline);
        backend.prepare(job.folder.path());
        ASSERT_EQ(job.generate().buildValidated, true) << job.log();
        RunningService service(job.request);
        test(service, job);
    }
}

const QByteArray megabyte(1 << 20, 'x');

const QList<Exchange> beforeRestart = {
    {"GET /api/author", {}, 200, "[]"},
    {"POST /api/author", R"({"name": "Ada", "born": "1815-12-10", "id": 7, "createdAt": "never"})", 201,
     R"({"id": 1, "name": "Ada", "born": "1815-12-10T00:00:00", "favorites": []})"},
    {"POST /api/book", R"({"title": "Größe'); DROP TABLE book;--", "author": 1, "unitPrice": 9.99, "isRead": false})",
     201, R"({"id": 1, "title": "Größe'); DROP TABLE book;--", "author": 1, "unitPrice": 9.99, "isRead": false})"},
    {"POST /api/book", R"({"title": "007", "author": 1, "isRead": null})", 201,
     R"({"id": 2, "title": "007", "unitPrice": null, "isRead": null})"},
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

const QList<Exchange> afterRestart = {
    {"GET /api/author", {}, 200, R"([{"id": 1, "name": "Ada", "born": "2024-12-12T08:30:00", "favorites": [1]}])"},
    {"GET /api/book", {}, 200, R"([{"id": 1, "isRead": true}, {"id": 3, "title": ")" + megabyte + "\"}]"},
    {"DELETE /api/book/3", {}, 200, "null"},
    {"POST /api/book", R"({"title": "No id is given twice", "author": 1})", 201, R"({"id": 4})"},
};

void expectOpenToFrontends(const RunningService& service)
{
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
    EXPECT_EQ(preflight("http://localhost:9999").value("Access-Control-Allow-Origin"), "");
    if (QNetworkInterface::allAddresses().contains(QHostAddress::LocalHostIPv6))
        EXPECT_EQ(await(service.send("GET /api/author", {}, {}, u"[::1]"_s)).status, 200);
}
} // namespace

TEST(ServiceContractTest, AnswersEveryRequestAndRemembers)
{
    withEachService([](RunningService& service, BackendJob& job) {
        service.expect(beforeRestart);
        expectOpenToFrontends(service);
        const QJsonValue book = Json::parse(await(service.send("GET /api/book/1")).body)[u"data"];
        for (const QStringView stamp : {u"createdAt", u"updatedAt"})
            EXPECT_THAT(book[stamp].toString().toStdString(), testing::MatchesRegex("20..-..-..T..:..:.."));

        const BackendTraits& backend = traitsOf(job.request.backendFramework);
        EXPECT_EQ(await(service.send("GET " + backend.swaggerPath.toUtf8())).status, 200);
        EXPECT_TRUE(await(service.send("GET " + backend.openApiPath.toUtf8())).body.contains("/book/{id}"));

        service.kill();
        QFile::copy(job.folder.filePath(u".env.example"_s), job.folder.filePath(u".env"_s)); // as the README says
        service.start();
        service.expect(afterRestart);
    });
}

TEST(ServiceContractTest, KeepsWhatItHasConfirmedWhenKilledAmidWrites)
{
    withEachService([](RunningService& service, BackendJob&) {
        std::vector<Task<HttpResponse>> writes;
        for (int number = 0; number < 40; ++number)
            writes.push_back(service.send("POST /api/author", R"({"name": ")" + megabyte.first(100'000) + "\"}"));
        QSet<qint64> ids;
        for (size_t number = 0; number < writes.size(); ++number) {
            if (number == 5)
                service.kill();
            try {
                const qint64 id = Json::parse(await(std::move(writes[number])).body)[u"data"][u"id"].toInteger();
                EXPECT_FALSE(ids.contains(id));
                ids << id;
            } catch (const HttpError&) {
                EXPECT_GE(number, 5u);
            }
        }
        service.start();
        for (const qint64 id : std::as_const(ids))
            service.expect({{"GET /api/author/" + QByteArray::number(id), {}, 200, "{}"}});
    });
}

TEST(ServiceContractTest, TakesNamesThatLanguagesAndDatabasesKeepForThemselves)
{
    QString outline =
        u"- Order: from (string), default (int), dueDate (date), due_date (text), created_at (date), createdAt (date), "
        u"constructor (text, optional), next (Class), items ([Order])\n"
        u"- Class: order (Order), parent (Class)\n- Größe: Maß (int)\n- Index: a (int)\n- OrderItems: a (int)\n"
        u"- SqliteFile: a (int)\n- User: passwordHash (text)\n"_s;
    for (int number = 7; number < 50; ++number)
        outline += u"- Thing%1: next (Thing%2)\n"_s.arg(number).arg(number == 49 ? 7 : number + 1);
    withEachService(
        [](RunningService& service, BackendJob&) {
            const QByteArray order = R"({"from": "a", "default": 1, "dueDate": "2024-01-01T00:00:00",
                "due_date": "2024-01-02T00:00:00", "created_at": "2024-01-03T00:00:00"})";
            service.expect({
                {"POST /api/order", order, 201, order},
                {"POST /api/class", R"({"order": 1})", 201, R"({"order": 1, "parent": null})"},
                {"PUT /api/order/1", R"({"items": [1]})", 200, R"({"items": [1], "constructor": null})"},
                {"PUT /api/class/1", R"({"parent": 1})", 200, R"({"parent": 1})"},
                {"DELETE /api/class/1", {}, 200, "null"},
                {"DELETE /api/order/1", {}, 200, "null"},
                {"POST /api/gr%C3%B6%C3%9Fe", R"({"Maß": 3})", 201, R"({"Maß": 3})"},
                {"POST /api/index", R"({"a": 1})", 201, R"({"a": 1})"},
                {"POST /api/orderitems", R"({"a": 1})", 201, R"({"a": 1})"},
                {"POST /api/thing49", "{}", 201, R"({"next": null})"},
                {"GET /api/users", {}, 200, "[]"},
            });
        },
        outline);
}
