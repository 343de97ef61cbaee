/*
 * Plays the phone's part in pairing: begin() opens a session and yields its token, request()
 * builds the body a device would post, and statusFor() sends it to the handler. The tests then
 * check the reply and what CompanionPairedDevices has stored. The secret store is shared by the
 * whole suite, while the handler and the device identifier are new for each test.
 */
#include "base/Json.h"
#include "companion/pairing/CompanionPairingHandler.h"
#include "companion/pairing/CompanionPairingQR.h"
#include "support/Await.h"
#include "support/Installed.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>
#include <ZXing/ReadBarcode.h>

using namespace Qt::StringLiterals;

class CompanionPairingTest : public testing::Test
{
protected:
    static void SetUpTestSuite() { store = install<SecretStore, ScriptedSecretStore>(); }

    CompanionPairingSession begin(std::chrono::seconds ttl = 60s)
    {
        return await(handler.beginSession(u"192.168.1.20"_s, 11435, CompanionConnectionMode::portForward, ttl));
    }

    // Builds a valid request with a 32-byte key; changes replace or add members, so that a case
    // can spoil a single one.
    CompanionHTTPRequest request(const QString& token, const QJsonObject& changes = {}) const
    {
        QJsonObject members{{u"pairing_token"_s, token},
                            {u"device_id"_s, id.toString(QUuid::WithoutBraces)},
                            {u"public_key_base64"_s, QString::fromLatin1(QByteArray(32, 'k').toBase64())}};
        for (const QString& name : changes.keys())
            members.insert(name, changes[name]);
        return {.body = Json::compact(members)};
    }

    int statusFor(const QString& token) { return await(handler.handle(request(token))).status; }

    static inline ScriptedSecretStore* store = nullptr;
    const QUuid id = QUuid::createUuid();
    CompanionPairedDevices devices{KeychainManager::shared()};
    CompanionPairingHandler handler{devices};
};

TEST_F(CompanionPairingTest, PairsOneDevicePerCode)
{
    const CompanionPairingSession session = begin();
    const QImage image = CompanionPairingQR::image(session, 240).convertToFormat(QImage::Format_Grayscale8);
    // ZXing reads the pixels in place, so image has to outlive this call. Lum expects one byte per
    // pixel, as in Grayscale8, and the row length is passed because QImage pads its rows to
    // multiples of four bytes.
    const auto scanned = ZXing::ReadBarcode(
        {image.constBits(), image.width(), image.height(), ZXing::ImageFormat::Lum, int(image.bytesPerLine())});
    ASSERT_TRUE(scanned.isValid());
    EXPECT_EQ(scanned.ecLevel().front(), 'M');
    const QString hostKey = u"sha256:"_s + session.macPubkeyFingerprint;
    // Compares the whole object, so an additional member in the code fails as well. The session's
    // fingerprints have no "sha256:" prefix; the code adds it.
    EXPECT_EQ(Json::parseObject(QByteArray::fromStdString(std::string(scanned.bytes().begin(), scanned.bytes().end()))),
              (QJsonObject{{u"host"_s, u"192.168.1.20"_s},
                           {u"port"_s, 11435},
                           {u"pairing_token"_s, session.token},
                           {u"mac_pubkey_fingerprint"_s, hostKey},
                           {u"cert_fingerprint"_s, QString(u"sha256:"_s + session.certFingerprint)},
                           {u"mode"_s, u"port_forward"_s},
                           {u"ttl_seconds"_s, 60}}));

    // Not awaited yet, so the second request arrives before this one's result is collected. The
    // token has to be spent as soon as it is accepted, not once the device is saved.
    Task<CompanionHTTPResponse> first = handler.handle(request(session.token));
    EXPECT_EQ(statusFor(session.token), 401);
    EXPECT_EQ(Json::parseObject(await(std::move(first)).body),
              (QJsonObject{{u"ok"_s, true},
                           {u"device_id"_s, id.toString(QUuid::WithoutBraces).toUpper()},
                           {u"mac_pubkey_fingerprint"_s, hostKey}}));
    // The request had no device_name, so the default name is stored.
    EXPECT_EQ(await(devices.get(id))->name, u"Device"_s);
}

TEST_F(CompanionPairingTest, InvalidRequestsDoNotInvalidatePairingCodes)
{
    const QString token = begin().token;
    // All cases share one session. An identifier that is no UUID counts as missing, a key of 33
    // bytes is one too long, and the token's case matters.
    const std::pair<CompanionHTTPRequest, QString> cases[] = {
        {{.body = "[]"}, u"Body must be JSON."_s},
        {request({}), u"Missing pairing fields."_s},
        {request(token, {{u"device_id"_s, u"phone"_s}}), u"Missing pairing fields."_s},
        {request(token, {{u"public_key_base64"_s, QString::fromLatin1(QByteArray(33, 'k').toBase64())}}),
         u"public_key_base64 must be a valid Ed25519 public key."_s},
        {request(token.toLower()), u"Pairing token invalid or expired."_s},
    };
    for (const auto& [refused, detail] : cases)
        EXPECT_EQ(Json::parseObject(await(handler.handle(refused)).body).value(u"detail").toString(), detail);
    // The refused attempts have not used up the token.
    EXPECT_EQ(statusFor(token), 200);
}

TEST_F(CompanionPairingTest, RejectsReplacedCanceledOrExpiredCodes)
{
    const QString replaced = begin().token;
    // Starting a second session replaces the first one and its token.
    const QString cancelled = begin().token;
    EXPECT_EQ(statusFor(replaced), 401);
    handler.cancelSession();
    EXPECT_EQ(statusFor(cancelled), 401);

    int expiries = 0;
    QObject::connect(&handler, &CompanionPairingHandler::pairingDidExpire, [&] { ++expiries; });
    // With a lifetime of zero the session expires without any request, and the signal tells when
    // that has happened.
    const QString expired = begin(0s).token;
    ASSERT_TRUE(waitUntil([&] { return expiries == 1; }));
    EXPECT_EQ(statusFor(expired), 401);
}

TEST_F(CompanionPairingTest, SanitizesDeviceDetails)
{
    // Both values come from the device: a known platform gets its usual spelling, and 10,000
    // characters are cut to 100.
    await(handler.handle(
        request(begin().token, {{u"platform"_s, u"VSCode"_s}, {u"device_name"_s, QString(10'000, u'x')}})));
    EXPECT_EQ(await(devices.get(id))->platform, u"VS Code"_s);
    EXPECT_EQ(await(devices.get(id))->name.size(), 100);
}

TEST_F(CompanionPairingTest, ReportsDevicesThatCannotBeSaved)
{
    store->refusesWrites = true;
    EXPECT_EQ(statusFor(begin().token), 500);
    // The store outlives this test, so leaving the flag set would make later pairings fail.
    store->refusesWrites = false;
}
