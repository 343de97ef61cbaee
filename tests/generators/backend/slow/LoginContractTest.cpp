/*
 * Generates a backend with logins, starts it and sends two batches of requests. The first shows
 * that a request without a token gets 401, then signs in. The access token from that login goes
 * with the second batch, whose logout comes before the last request, so the same token must be
 * refused there.
 */
#include "../BackendJob.h"
#include "RunningService.h"
#include "support/NpmPackages.h"

using namespace Qt::StringLiterals;

TEST(LoginContractTest, OnlyAccountsGetIn)
{
    BackendJob job(u"backend-logins"_s);
    NpmPackages(u"tests/generators/backend/slow/node"_s).pinIn(job.folder.path());
    ASSERT_EQ(job.generate().buildValidated, true) << job.log();
    const RunningService service(job.request);
    const QJsonValue session = service.expect(
        {{"GET /api/book", {}, 401, "token"},
         {"POST /api/auth/login", R"({"email": "admin@example.com", "password": "choose your own"})", 200, "{}"}});
    service.expect({{"POST /api/book", R"({"title": "a", "borrower": 1})", 201, R"({"borrower": 1})"},
                    {"POST /api/auth/register", R"({"email": "a@b.c", "username": "a", "password": "b"})", 201, "{}"},
                    {"GET /api/users", {}, 200, R"([{"role": "admin"}, {"role": "user"}])"},
                    {"POST /api/auth/logout", {}, 200, "null"},
                    {"GET /api/auth/me", {}, 401, "token"}},
                   session[u"accessToken"].toString().toUtf8());
}
