/*
 * Proves accounts, sessions and password resets over HTTP in three rounds of generated services.
 * The first plays a long scenario in which strangers, the administrator and a user send lists of
 * requests, after which the service is restarted with edited files. The second has no mail server,
 * and the third adds logins to a project that already has its own users. The steps of a scenario
 * build on each other: they need a new database, in which the administrator has id 1 and Eve gets
 * id 2. Session objects carry the tokens from step to step, and a local mail server catches the
 * reset links.
 */
#include "base/FileHash.h"
#include "EachService.h"

#include <gmock/gmock.h>
#include <QDir>
#include <QMessageAuthenticationCode>
#include <QTcpServer>

using namespace Qt::StringLiterals;

namespace {
// The service gets it as JWT_SECRET, so the test can sign valid tokens itself. Later,
// restartWithOtherSettings finds it in the files by its text and removes it.
const QByteArray secret = "a secret of the test, long enough for HS256";
const QByteArray adminPassword = "Größe 'ten' $1";

/// Accepts every email.
struct MailServer : QTcpServer
{
    // Everything that clients have sent, commands included, until resetOf clears it.
    QByteArray received;

    MailServer()
    {
        // Without a port, the system picks a free one, which proveLoginContract passes on as
        // SMTP_PORT.
        listen(QHostAddress::LocalHost);
        connect(this, &QTcpServer::newConnection, [this] {
            QTcpSocket* client = nextPendingConnection();
            client->write("220 ready\r\n");
            // The lambda is created anew for each client, so every connection has its own
            // `isInMail`, which lasts from one packet to the next.
            connect(client, &QTcpSocket::readyRead, [this, client, isInMail = false]() mutable {
                // A packet may end in the middle of a line. The rest is left in the buffer until
                // the line is complete.
                while (client->canReadLine()) {
                    const QByteArray line = client->readLine();
                    const bool begins = !isInMail && line.toUpper() == "DATA\r\n";
                    received += line;
                    // DATA starts a mail and a line with a single dot ends it. Lines in between
                    // get no answer: DATA gives 354, the text nothing, and the dot 250. An answer
                    // to every line would confuse the client's order of replies.
                    isInMail = begins || (isInMail && line != ".\r\n");
                    if (begins || !isInMail)
                        client->write(begins                         ? "354 go on\r\n"
                                      : line.toUpper() == "QUIT\r\n" ? "221 bye\r\n"
                                                                     : "250 ok\r\n");
                }
            });
        });
    }

    /// Requests a link to reset the password, and returns the request body that sets this password with the link's
    /// token.
    QByteArray resetOf(const RunningService& service, const QByteArray& email, const QByteArray& password)
    {
        // Without this, the wait below would already be satisfied by the end of an earlier mail.
        received.clear();
        // Both addresses get the same answer, so it doesn't reveal who has an account. Only the
        // mail tells them apart.
        service.expect({{"POST /api/auth/forgot-password", R"({"email": "nobody@example.com"})", 200, "null"},
                        {"POST /api/auth/forgot-password", R"({"email": ")" + email + "\"}", 200, "null"}});
        // The dot line marks the end of the mail. Before it arrives, the link may be incomplete.
        EXPECT_TRUE(waitUntil([&] { return received.contains("\r\n.\r\n"); }));
        EXPECT_TRUE(received.contains('<' + email + '>') && !received.contains("nobody@"));
        // Undoes the quoted-printable encoding. Soft line breaks go first, because a decoded `=`
        // at the end of a line would look like one. For example, `token=3Dab=`, a line break and
        // `c` become `token=abc`.
        const QString mail = QString::fromUtf8(received.replace("=\r\n", "").replace("=3D", "="));
        const QString token =
            QRegularExpression(uR"(http://localhost:5173/reset-password\?token=(\S+))"_s).match(mail).captured(1);
        return R"({"token": ")" + token.toUtf8() + R"(", "password": ")" + password + "\"}";
    }
};

struct Session
{
    Session(const QJsonValue& data)
        : access(data[u"accessToken"].toString().toUtf8()),
          refresh(R"({"refreshToken": ")" + data[u"refreshToken"].toString().toUtf8() + "\"}")
    {
        // The keys have to match exactly, so an additional field such as a hash fails here.
        // QJsonObject returns them sorted.
        EXPECT_EQ(data[u"user"].toObject().keys().join(u' '), u"createdAt email id role username"_s);
    }

    // The bare token, without the `Bearer ` that the header needs.
    QByteArray access;
    QByteArray refresh; ///< the request body with its refresh token
};

// One body serves login, registration and updates. The texts are inserted into the JSON unescaped,
// so they must not contain double quotes or backslashes.
QByteArray credentials(const QByteArray& email, const QByteArray& password)
{
    return R"({"username": "Eve", "email": ")" + email + R"(", "password": ")" + password + "\"}";
}

Session logIn(const RunningService& service, const QByteArray& email, const QByteArray& password)
{
    // Session's constructor has to stay implicit, since it turns the data returned by expect()
    // into the result.
    return service.expect({{"POST /api/auth/login", credentials(email, password), 200, "{}"}});
}

// Both tokens have to be refused. The access token may still be correctly signed and unexpired, so
// the service can't judge it by its signature alone.
void expectEnded(const RunningService& service, const Session& session)
{
    service.expect({{"GET /api/book", {}, 401, "token"}, {"POST /api/auth/refresh", session.refresh, 401, "token"}},
                   session.access);
}

/// Signs the claims of a real token again, with another key. Without a key, the token isn't signed.
QByteArray forged(const QByteArray& token, const QByteArray& key, qint64 secondsLeft)
{
    // JSON web tokens use the URL alphabet without padding. Ordinary Base64 would make even a
    // correctly signed token invalid.
    constexpr auto base64 = QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals;
    // The claims are the middle one of the three parts. Keeping them means that a refusal is due
    // to the new expiry or signature.
    QJsonObject claims = Json::parseObject(QByteArray::fromBase64(token.split('.').value(1), base64));
    // With a negative number the token has already expired: -600 means ten minutes ago.
    claims[u"exp"_s] = QDateTime::currentSecsSinceEpoch() + secondsLeft;
    const QByteArray head = key.isEmpty() ? R"({"alg":"none","typ":"JWT"})" : R"({"alg":"HS256","typ":"JWT"})";
    const QByteArray text = head.toBase64(base64) + '.' + Json::pretty(claims).toBase64(base64);
    const QByteArray signature = QMessageAuthenticationCode::hash(text, key, QCryptographicHash::Sha256);
    // An unsigned token keeps its second dot, followed by an empty signature.
    return text + '.' + (key.isEmpty() ? QByteArray() : signature.toBase64(base64));
}

// A wrong password and an unknown address give the same message, so nobody learns which accounts
// exist. An overlong password counts as wrong and must not cause a server error. In a MongoDB
// filter, `{"$ne": null}` would match any account with an email, so only text is accepted.
const QList<Exchange> byStranger = {
    {"GET /api/book", {}, 401, "token"},
    {"POST /api/book", R"({"title": "a"})", 401, "token"},
    {"GET /api/users", {}, 401, "token"},
    {"GET /api/auth/me", {}, 401, "token"},
    {"POST /api/auth/register", credentials("mal@example.com", "x"), 401, "token"},
    {"POST /api/auth/login", credentials("admin@example.com", "wrong"), 401, "Invalid email or password"},
    {"POST /api/auth/login", credentials("nobody@example.com", "wrong"), 401, "Invalid email or password"},
    {"POST /api/auth/login", credentials("admin@example.com", QByteArray(100, 'x')), 401, "Invalid"},
    {"POST /api/auth/login", R"({"email": {"$ne": null}, "password": "x"})", 400, "email"},
    {"POST /api/auth/reset-password", R"({"token": "", "password": "x"})", 400, "token"},
};

const QList<Exchange> byAdministrator = {
    {"GET /api/auth/me", {}, 200, R"({"id": 1, "email": "admin@example.com", "username": "admin", "role": "admin"})"},
    {"POST /api/auth/register", credentials("Eve@Example.com", "first"), 201, R"({"id": 2, "role": "user"})"},
    {"POST /api/auth/register", credentials("EVE@example.com", "x"), 409, "taken"},
    {"POST /api/auth/register", credentials("long@example.com", QByteArray(100, 'x')), 400, "72"},
    {"POST /api/auth/register", credentials("empty@example.com", ""), 400, "password"},
    {"POST /api/auth/register", credentials("no address", "x"), 400, "email"},
    {"PUT /api/users/2", R"({"email": "ADMIN@example.com"})", 409, "taken"},
    {"PUT /api/users/2", R"({"role": "root"})", 400, "role"},
    {"PUT /api/users/2", R"({"username": "Eva", "password": "", "passwordHash": "x"})", 200,
     R"({"username": "Eva", "role": "user"})"},
    {"PUT /api/users/1", R"({"role": "user"})", 409, "last administrator"},
    {"DELETE /api/users/1", {}, 409, "last administrator"},
    {"DELETE /api/users/9", {}, 404, "not found"},
    {"GET /api/user", {}, 404, "route"},
    {"GET /api/users", {}, 200, R"([{"id": 1}, {"id": 2, "email": "eve@example.com"}])"},
    {"GET /api/users?limit=1", {}, 200, R"([{"id": 2, "email": "eve@example.com"}])", 2},
};

// The first request creates book 1 and the third deletes it, while borrower 9 doesn't exist. Id 2
// is Eve herself, so the 403 shows that users can't promote themselves.
const QList<Exchange> byUser = {
    {"POST /api/book", R"({"title": "a", "borrower": 2})", 201, R"({"borrower": 2})"},
    {"POST /api/book", R"({"title": "a", "borrower": 9})", 400, "borrower"},
    {"DELETE /api/book/1", {}, 200, "null"},
    {"PUT /api/users/2", R"({"role": "admin"})", 403, "administrator"},
    {"DELETE /api/users/1", {}, 403, "administrator"},
    {"POST /api/auth/register", credentials("mal@example.com", "x"), 403, "administrator"},
};

/// A book shows its borrower, so all readers may see everybody's name, but not the addresses.
void expectOnlyNames(const RunningService& service, const Session& session)
{
    // Compared for equality, because expect() accepts fields that aren't listed, and here an
    // additional email has to fail. Eve is called Eva since byAdministrator renamed her.
    const HttpResponse answer =
        await(service.send("GET /api/users", {}, {{"Authorization", "Bearer " + session.access}}));
    EXPECT_EQ(Json::parse(answer.body)[u"data"],
              Json::parse(R"([{"id": 1, "username": "admin"}, {"id": 2, "username": "Eva"}])"));
}

void expectOnlyTrueTokensToPass(const RunningService& service, const Session& session)
{
    // The properly signed copy has to pass first. Otherwise, the refusals below could merely mean
    // that forged() builds broken tokens.
    service.expect({{"GET /api/book", {}, 200, "[]"}}, forged(session.access, secret, 600));
    // In turn: expired, signed with a foreign key, unsigned, a refresh token in place of an access
    // token, and malformed. Splitting `{"refreshToken": "abc"}` at its quotes gives `abc` at index
    // 3.
    for (const QByteArray& token : {forged(session.access, secret, -600), forged(session.access, "foreign", 600),
                                    forged(session.access, {}, 600), session.refresh.split('"').value(3), "a.b"_qba})
        service.expect({{"GET /api/book", {}, 401, "token"}}, token);
}

void expectSessionsToEnd(const RunningService& service, const Session& admin, MailServer& mail)
{
    // Needs the account from byAdministrator, still with its first password. The second login
    // differs in case and opens a separate session.
    const Session first = logIn(service, "eve@example.com", "first");
    const Session other = logIn(service, "EVE@example.com", "first");
    service.expect(byUser, first.access);
    expectOnlyNames(service, first);

    // If a refresh token is used twice at the same time, it only works once.
    Task<HttpResponse> one = service.send("POST /api/auth/refresh", first.refresh);
    const HttpResponse two = await(service.send("POST /api/auth/refresh", first.refresh));
    const HttpResponse answers[] = {await(std::move(one)), two};
    // Either request may win, so only the sum is certain: one 200 and one 401.
    EXPECT_EQ(answers[0].status + answers[1].status, 200 + 401);
    // The comparison yields the index of the successful answer: 1 if `two` has status 200,
    // otherwise 0.
    const Session renewed = Json::parse(answers[two.status == 200].body)[u"data"];
    // Logging out ends this session only. The user's other one has to go on working.
    service.expect({{"POST /api/auth/logout", {}, 200, "null"}}, renewed.access);
    expectEnded(service, renewed);
    service.expect({{"GET /api/auth/me", {}, 200, R"({"id": 2})"}}, other.access);

    const QByteArray spaces = "   "; // a password may consist of them, unlike other required texts
    // Requested before the list of users is read, so that a pending reset token would show up
    // there if the service returned it.
    const QByteArray reset = mail.resetOf(service, "eve@example.com", spaces);
    EXPECT_THAT(await(service.send("GET /api/users", {}, {{"Authorization", "Bearer " + admin.access}}))
                    .body.toLower()
                    .toStdString(),
                testing::Not(testing::ContainsRegex("hash|token")));
    // The link works once and replaces the old password. It also ends `other`, a session that took
    // no part in the reset.
    service.expect({{"POST /api/auth/reset-password", reset, 200, "null"},
                    {"POST /api/auth/reset-password", reset, 400, "token"},
                    {"POST /api/auth/login", credentials("eve@example.com", "first"), 401, "Invalid"}});
    expectEnded(service, other);

    // Logging in with the three spaces proves that they weren't trimmed. Deleting the account then
    // has to end this session too.
    const Session last = logIn(service, "eve@example.com", spaces);
    service.expect({{"DELETE /api/users/2", {}, 200, "null"}}, admin.access);
    expectEnded(service, last);
}

/// The project's own files by their paths, including SQLite's data.
QMap<QString, QByteArray> filesOf(const QString& folder)
{
    QMap<QString, QByteArray> files;
    // Installed packages and Python's caches are left out, since callers search and rewrite
    // whatever this returns.
    for (const QFileInfo& entry : QDir(folder).entryInfoList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot)) {
        if (entry.isFile())
            files[entry.filePath()] = readFile(entry.filePath());
        else if (entry.fileName() != u"node_modules" && entry.fileName() != u"venv" &&
                 entry.fileName() != u"__pycache__")
            files.insert(filesOf(entry.filePath()));
    }
    return files;
}

/// Somebody who is logged in when the service restarts can continue with the same tokens.
void expectToKeepSessions(const ServiceUnderTest& target, const Session& session)
{
    // JWT_SECRET has been blanked by now, so tokens survive only if the service has stored a
    // secret of its own.
    target.service.kill();
    target.service.start();
    target.service.expect({{"POST /api/book", R"({"title": "Half-filled"})", 201, "{}"}}, session.access);
    target.service.expect({{"POST /api/auth/refresh", session.refresh, 200, "{}"}});
}

/// Other users of the computer can read neither the secret nor the database.
void expectPrivateData(const ServiceUnderTest& target)
{
    constexpr QFile::Permissions byOthers = QFile::ReadGroup | QFile::ReadOther;
    EXPECT_EQ(QFile::permissions(target.path(u"data/jwt-secret"_s)) & byOthers, QFile::Permissions());
    // Others can open a file only if they may also enter its folder. Mode 0644 is therefore
    // accepted in a folder with 0700, but not in one with 0755.
    const bool isOpen = QFile::permissions(target.path(u"data"_s)).testFlag(QFile::ExeOther);
    for (const QFileInfo& file : QDir(target.path(u"data"_s)).entryInfoList(QDir::Files))
        EXPECT_FALSE(isOpen && file.permission(QFile::ReadOther)) << file.filePath().toStdString();
}

/// Restarts the service without JWT_SECRET. Links to reset a password expire as soon as they're sent.
void restartWithOtherSettings(const ServiceUnderTest& target)
{
    // Stopped first, so that the service doesn't write its data while the files are read and
    // changed.
    target.service.kill();
    const QMap<QString, QByteArray> files = filesOf(target.request.outputPath);
    for (const auto& [path, text] : files.asKeyValueRange()) {
        // The password must not appear as plain text in any project file, including SQLite's
        // database.
        EXPECT_FALSE(text.contains(adminPassword)) << path.toStdString();
        QByteArray changed = text;
        // The generated languages write the lifetime differently, and spellings that don't occur
        // change nothing. The added minus sign puts the expiry into the past: a lifetime of 3600
        // would become -3600.
        changed.replace(secret, "")
            .replace("RESET_TOKEN_SECONDS: ", "RESET_TOKEN_SECONDS: -")
            .replace("RESET_TOKEN_SECONDS = ", "RESET_TOKEN_SECONDS = -")
            .replace("resetTokenLifetime = ", "resetTokenLifetime = -")
            .replace(".plusHours(1)", ".minusHours(1)");
        if (changed != text)
            writeFile(path, changed);
    }
    target.service.start();
}
/// Until December 2026, the columns of logins had no prefix. When an app from that time is changed, its accounts have
/// to keep their passwords and roles.
void expectFormerLoginsToWork(const ServiceUnderTest& target)
{
    QMap<QString, QByteArray> files = filesOf(target.request.outputPath);
    // Removing the prefix from a binary file would shift its contents and damage it. Text files
    // without the prefix need no change.
    files.removeIf([](const auto& file) { // the database, and compiled classes
        return file.value().contains('\0') || !file.value().contains("account_");
    });
    // The service first runs with the former column names, so that the database gets an account in
    // them, and then with the current sources again.
    target.service.kill();
    for (const auto& [path, text] : files.asKeyValueRange())
        writeFile(path, QByteArray(text).replace("account_", ""));
    target.service.start();
    logIn(target.service, "admin@example.com", adminPassword);
    target.service.kill();
    for (const auto& [path, text] : files.asKeyValueRange())
        writeFile(path, text);
    target.service.start();
    // The password and the role have to come over from the former columns, which is why both are
    // checked.
    const Session admin = logIn(target.service, "admin@example.com", adminPassword);
    target.service.expect({{"GET /api/auth/me", {}, 200, R"({"role": "admin"})"}}, admin.access);
}
} // namespace

void proveLoginContract(BackendFramework framework, const QList<DatabaseType>& databases)
{
    // It has to outlive the first round, whose services send their mail to its port.
    MailServer mail;
    CodeGenerationRequest request = BackendJob(u"backend-logins"_s).request;
    request.adminPassword = QString::fromUtf8(adminPassword);
    request.earlierEntities = request.approvedEntities;
    // The second arg() also searches the inserted secret, so the secret must not contain a percent
    // sign followed by a digit.
    const QString settings =
        u"JWT_SECRET=%1\nSMTP_HOST=127.0.0.1\nSMTP_PORT=%2\n"_s.arg(QString::fromUtf8(secret)).arg(mail.serverPort());
    withEachService(
        framework, databases, request,
        [&](const ServiceUnderTest& target) {
            const RunningService& service = target.service;
            service.expect(byStranger);
            const Session admin = logIn(service, "admin@example.com", adminPassword);
            service.expect(byAdministrator, admin.access);
            expectOnlyTrueTokensToPass(service, admin);
            expectSessionsToEnd(service, admin, mail);
            // A new password also ends the session of the administrator who sets it.
            service.expect({{"PUT /api/users/1", credentials("boss@example.com", "new"), 200, "{}"}}, admin.access);
            expectEnded(service, admin);
            const Session boss = logIn(service, "boss@example.com", "new");

            restartWithOtherSettings(target);
            // The restart changed the signing secret, so tokens from before it are worthless.
            expectEnded(service, boss);
            // The restart must not create the first administrator again, because the account still
            // exists under its new address.
            service.expect(
                {{"POST /api/auth/login", credentials("admin@example.com", adminPassword), 401, "Invalid"},
                 {"POST /api/auth/reset-password", mail.resetOf(service, "boss@example.com", "x"), 400, "expired"}});
            expectToKeepSessions(target, logIn(service, "boss@example.com", "new"));
            // Comes after the restart without JWT_SECRET, since it needs the stored secret file.
            expectPrivateData(target);
            EXPECT_TRUE(await(service.send("GET " + traitsOf(target.request.backendFramework).openApiPath.toUtf8()))
                            .body.contains("/auth/login"));
            // Last, because it adds another administrator and replaces sources. Databases without
            // SQL have no columns to rename.
            if (traitsOf(target.request.databaseType).isSql)
                expectFormerLoginsToWork(target);
        },
        settings);

    // Here, no entity refers to a user. Ordinary users therefore don't need anybody's name, and
    // the list that showed names in the first round answers 403.
    request.approvedEntities = EntityDefinition::parseFromText(u"DATA MODELS:\n- Book: title (text)"_s);
    withEachService(framework, databases.first(1), request, [](const ServiceUnderTest& target) {
        const Session admin = logIn(target.service, "admin@example.com", adminPassword);
        target.service.expect({{"POST /api/auth/register", credentials("eve@example.com", "first"), 201, "{}"}},
                              admin.access);
        for (const QByteArray address : {"eve@example.com", "nobody@example.com"}) // no mail server is configured
            target.service.expect({{"POST /api/auth/forgot-password", credentials(address, ""), 409, "administrator"}});
        target.service.expect({{"GET /api/users", {}, 403, "administrator"}},
                              logIn(target.service, "eve@example.com", "first").access);
    });

    // If MongoDB was the only database, the list becomes empty and this round does nothing.
    QList<DatabaseType> schemas = databases;
    schemas.removeAll(DatabaseType::mongodb);
    request.includeAuth = false;
    // This User belongs to the app and has a number as its role, while accounts need a text.
    // Adding logins has to convert the table without losing its records.
    request.approvedEntities =
        EntityDefinition::parseFromText(u"DATA MODELS:\n- User: role (int), name (text), email (text, optional)"_s);
    withEachService(framework, schemas, request, [](const ServiceUnderTest& target) {
        target.service.expect({{"POST /api/user", R"({"role": 3, "name": "Bob"})", 201, "{}"}});
        // Generates the project once with each password.
        for (const QByteArray& password : {adminPassword, "a new one"_ba}) {
            // Stopped before its files are generated again underneath it.
            target.service.kill();
            if (QFile::remove(target.path(u"package.json"_s))) // otherwise, the lock file would be put aside with it
                NpmPackages(nodePackages).pinIn(target.request.outputPath);
            BackendJob job;
            job.request = target.request;
            job.request.includeAuth = true;
            // In the second pass the administrator already exists, so generating with another
            // password has to replace the stored one.
            job.request.adminPassword = QString::fromUtf8(password);
            // Java can't compile the earlier UserService anymore, so the run has to know that it may be removed.
            for (const QString& path : filesOf(target.path(u"src"_s)).keys())
                job.earlierFileHashes[path] = fileHash(path, QFileInfo(path).size());
            ASSERT_EQ(job.generate().buildValidated, true) << job.log();
            target.service.start();
            // Bob's name becomes his username and his missing email an empty text. His role 3 must
            // turn into no role at all, so that an app's old number never grants rights.
            target.service.expect({{"GET /api/users",
                                    {},
                                    200,
                                    R"([{"username": "Bob", "email": "", "role": ""}, {"username": "admin"}])"}},
                                  logIn(target.service, "admin@example.com", password).access);
        }
    });
}
