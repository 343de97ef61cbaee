/*
 * Plays a paired device that talks to the program over HTTPS. The test copies the pairing code
 * from the settings, registers a public key with it, and signs its requests with the matching
 * private key. It then follows the status of the same request through a restart, the revocation
 * and the switching off of the host.
 */
#include "base/Ed25519.h"
#include "base/http/Http.h"
#include "base/Json.h"
#include "companion/devices/BearerToken.h"
#include "companion/devices/CompanionAuth.h"
#include "e2e/User.h"
#include "support/Await.h"

#include <csignal>
#include <QClipboard>
#include <QGuiApplication>

using namespace Qt::StringLiterals;

/// A device that only knows the pairing code.
class LLMHostTest : public testing::Test
{
protected:
    /// Returns the status, or 0 if the server isn't running yet.
    int call(const QByteArray& method, const QString& path, const QByteArray& body = {})
    try {
        // Signed anew for each call, since a token is bound to the current time. The address and
        // certificate hash come from the pairing code, so that has to be read first.
        const QByteArray token = BearerToken::sign(id, key, QDateTime::currentSecsSinceEpoch(), 60);
        return await(Http::fetch({.method = method,
                                  .url = u"https://127.0.0.1:%1%2"_s.arg(code.value(u"port").toInt()).arg(path),
                                  .headers = {{"Authorization", "Bearer " + token}},
                                  .body = body,
                                  .certificateHash = code.value(u"cert_fingerprint").toString().mid(7).toLatin1()}))
            .status;
    } catch (const HttpError&) {
        // No HTTP status is 0, so a caller that polls simply tries again.
        return 0;
    }

    bool comesToBeAnswered(int status)
    {
        // Spreads the polls so that they stay within the limit: 60 requests per minute would mean
        // a pause of 1000 ms.
        constexpr std::chrono::milliseconds pause = 60'000ms / CompanionAuth::requestsPerMinute;
        return waitUntil([&] { return await(sleepFor(pause)) && call("GET", u"/api/quor/info"_s) == status; });
    }

    Program quorin;
    User user{quorin};
    const QUuid id = QUuid::createUuid();
    const QByteArray key = Ed25519::newPrivateKey();
    QJsonObject code;
};

TEST_F(LLMHostTest, ServesAPairedDeviceUntilRevoked)
{
    quorin.writeSettings();
    quorin.start();
    ASSERT_TRUE(user.openSettings(u"LLM Host"_s));
    for (const QString& name : {u"Enabled"_s, u"Pair a New Device"_s, u"Show details"_s, u"Copy Pairing JSON"_s})
        ASSERT_TRUE(user.click(name));
    ASSERT_TRUE(waitUntil([] { return QGuiApplication::clipboard()->text().startsWith(u'{'); }));
    code = Json::parseObject(QGuiApplication::clipboard()->text().toUtf8());

    const QJsonObject device{{u"pairing_token"_s, code.value(u"pairing_token")},
                             {u"device_id"_s, id.toString(QUuid::WithoutBraces)},
                             {u"device_name"_s, u"Ann's phone"_s},
                             {u"public_key_base64"_s, QString::fromLatin1(Ed25519::publicKey(key).toBase64())}};
    ASSERT_EQ(call("POST", u"/pair"_s, Json::compact(device)), 200);
    EXPECT_TRUE(user.sees(u"Ann's phone"_s));

    kill(pid_t(quorin.processId()), SIGTERM);
    ASSERT_TRUE(quorin.hasEnded());
    // The device keeps its old code, so the port, certificate and pairing must all outlast the
    // restart.
    quorin.start();
    ASSERT_TRUE(comesToBeAnswered(200));

    ASSERT_TRUE(user.openSettings(u"LLM Host"_s));
    ASSERT_TRUE(user.click(u"Revoke"_s));
    ASSERT_TRUE(user.sees(u"Revoke “Ann's phone”?"_s));
    // The first click only brings up the question. This one confirms it.
    ASSERT_TRUE(user.click(u"Revoke"_s));
    EXPECT_TRUE(comesToBeAnswered(401));
    ASSERT_TRUE(user.click(u"Enabled"_s));
    EXPECT_TRUE(comesToBeAnswered(403));
}
