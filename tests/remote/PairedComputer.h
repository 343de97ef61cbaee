/*
 * Lets pairing tests run against a local HTTPS server and a scripted keyring. codeOf() describes
 * the server in a pairing code, pair() parses the code and performs the pairing, and the result
 * ends up in the shared PairedHostStore.
 */
#pragma once

#include "base/Json.h"
#include "remote/PairedHostPairing.h"
#include "remote/PairedHostStore.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/ScriptedDesktop.h"
#include "support/ScriptedSecretStore.h"

#include <gmock/gmock.h>

using namespace Qt::StringLiterals;

/// A companion server that accepts every pairing, and an empty keyring.
class PairedComputer : public testing::Test
{
protected:
    struct Secrets : ScriptedSecretStore
    {
        QString refusedAccount;

        Task<bool> write(QString account, QString value) override
        {
            // A refused write never reaches the base class, so the stored secrets stay as they
            // were.
            co_return account != refusedAccount&& co_await ScriptedSecretStore::write(account, value);
        }
    };

    static void SetUpTestSuite()
    {
        // SecretStore owns the object. The plain pointer only lets tests inspect and lock it.
        SecretStore::install(std::unique_ptr<SecretStore>(keyring = new Secrets));
        Desktop::install(std::make_unique<ScriptedDesktop>());
    }

    PairedComputer() { server.answer("/pair", R"({"ok": true, "mac_pubkey_fingerprint": "sha256:AB12"})"); }
    // The store is shared, so a pairing left here would carry over into the next test.
    ~PairedComputer() override { await(store.revoke()); }

    static QString codeOf(const HttpServer& server, const QJsonObject& changes = {})
    {
        // The fingerprints differ in case from what the server reports, ab12 against AB12, so the
        // comparison must ignore case.
        QJsonObject code{
            {u"host"_s, u"127.0.0.1"_s},
            {u"port"_s, QUrl(server.url()).port()},
            {u"pairing_token"_s, u"token"_s},
            {u"mac_pubkey_fingerprint"_s, u"sha256:ab12"_s},
            {u"cert_fingerprint"_s, u"sha256:"_s + QString::fromLatin1(server.certificateHash().toUpper())},
            {u"mode"_s, u"lan"_s}};
        for (const QString& name : changes.keys())
            code[name] = changes[name];
        return QString::fromUtf8(Json::compact(code));
    }

    static PairedHost pair(const QString& code)
    {
        return await(PairedHostPairing::performPairing(PairedHostPairing::parseQR(code)));
    }

    static inline Secrets* keyring = nullptr;
    PairedHostStore& store = PairedHostStore::shared();
    HttpServer server{HttpServer::Encryption::selfSigned};
};

/// The message of the Error that the call throws.
inline std::string failureOf(auto call)
try {
    call();
    return "no failure";
} catch (const Error& error) {
    return error.what();
}
