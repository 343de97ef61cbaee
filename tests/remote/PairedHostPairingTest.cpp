/*
 * Checks that a pairing survives a restart with a locked keyring, and that failed attempts leave
 * the earlier pairing alone. The failures range from unreadable codes through wrong certificates
 * and odd answers to a keyring that refuses to save.
 */
#include "remote/PairedComputer.h"

using PairedHostPairingTest = PairedComputer;
using testing::HasSubstr;

TEST_F(PairedHostPairingTest, RestoresPairingsAfterUnlocking)
{
    PairedHost host = pair(codeOf(server));
    ASSERT_TRUE(await(store.updateModel(u"phi3"_s)));
    host.model = u"phi3"_s;
    // Saving keeps only whole seconds, so the milliseconds have to go before the comparison.
    host.pairedAt = QDateTime::fromSecsSinceEpoch(host.pairedAt.toSecsSinceEpoch());

    KeychainManager keychain(*keyring);
    // A second store on the same keyring stands for the restarted program.
    PairedHostStore restarted(keychain);
    keyring->isLocked = true;
    await(restarted.ensureLoaded());
    EXPECT_EQ(restarted.state(), PairedHostStore::State::locked);
    // A locked keyring can't delete anything, so revoking must report failure.
    EXPECT_FALSE(await(restarted.revoke()));
    keyring->unlock();
    // Unlocking alone has to trigger the loading, without another call of ensureLoaded().
    ASSERT_TRUE(waitUntil([&] { return restarted.current().has_value(); }));
    EXPECT_TRUE(restarted.current() == host);

    EXPECT_TRUE(await(restarted.revoke()));
    EXPECT_TRUE(keyring->secrets.isEmpty());
}

TEST_F(PairedHostPairingTest, PreservesTheOldPairingAfterFailures)
{
    const PairedHost earlier = pair(codeOf(server));
    const auto secrets = keyring->secrets;
    const struct
    {
        QJsonObject changes;
        const char* message;
        QByteArray answer = R"({"ok": true})";
        int status = 200;
        // Zero means that the attempt must fail before any request is sent. With a wrong
        // certificate, the pairing token is therefore never transmitted.
        size_t requests = 0;
    } cases[] = {
        {{{u"port"_s, u"80"_s}}, "Pairing code unreadable: not a Quorin pairing code"},
        {{{u"mode"_s, QJsonValue()}}, "not a Quorin pairing code"},
        {{{u"host"_s, u"a b/c"_s}}, "Pairing code unreadable: bad host"},
        {{{u"host"_s, u"::1"_s}, {u"port"_s, 9}}, "Couldn't reach the remote computer: "},
        {{{u"cert_fingerprint"_s, u"sha256:00"_s}}, "doesn't match the pairing code"},
        {{{u"cert_fingerprint"_s, u""_s}}, "doesn't match the pairing code"},
        {{}, "HTTP 500 — a b", "a\n\n\nb", 500, 1},
        {{}, "Token expired or already used.", "{}", 401, 1},
        {{}, R"(refused pairing: HTTP 200 — {"ok": false})", R"({"ok": false})", 200, 1},
        {{}, "HTTP 403 — (no body)", "\xff", 403, 1},
        {{}, "an unexpected response", R"({"ok": true})" + QByteArray(17 << 20, ' '), 200, 1},
        {{}, "possible swap", R"({"ok": true, "mac_pubkey_fingerprint": "sha256:"})", 200, 1},
        {{}, "couldn't be saved", R"({"ok": true})", 200, 1},
    };
    // Affects only the last row, since the others fail before anything is saved.
    keyring->refusedAccount = u"com.quorin.remote.privkey"_s;
    for (const auto& row : cases) {
        HttpServer other(HttpServer::Encryption::selfSigned);
        other.answer("/pair", row.answer, row.status);
        EXPECT_THAT(failureOf([&] { pair(codeOf(other, row.changes)); }), HasSubstr(row.message));
        EXPECT_EQ(other.requests().size(), row.requests) << row.message;
        // Both the pairing in memory and the stored secrets must be unchanged after each failure.
        EXPECT_TRUE(store.current() == earlier && keyring->secrets == secrets) << row.message;
    }
    // The keyring serves the whole suite, so the refusal must not outlast this test.
    keyring->refusedAccount.clear();
}
