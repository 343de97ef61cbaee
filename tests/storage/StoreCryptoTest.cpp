/*
 * Checks that single texts are sealed and opened correctly, and that loading a key never
 * overwrites one that exists. The objects under test get their key from a keychain manager on a
 * scripted store, whose contents and failures the tests set directly. An object can't encrypt
 * until `loadEncryptionKey` has succeeded.
 */
#include "storage/StoreCrypto.h"
#include "support/Await.h"
#include "support/ScriptedSecretStore.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
struct StoreCryptoTest : testing::Test
{
    StoreCrypto crypto()
    {
        return {u"NotesKey"_s, u"[Quorin] Sealing failed"_s, u"[Quorin] Opening failed"_s, keychain};
    }

    ScriptedSecretStore secrets;
    KeychainManager keychain{secrets};
};
} // namespace

TEST_F(StoreCryptoTest, DecryptsStandardDataAndRejectsTampering)
{
    // The key, nonce, text, and tag of NIST's AES-256-GCM test case 15, without additional data.
    secrets.secrets[u"NotesKey"_s] = QString::fromLatin1(
        QByteArray::fromHex("feffe9928665731c6d6a8f9467308308feffe9928665731c6d6a8f9467308308").toBase64());
    const QByteArray text = QByteArray::fromHex("d9313225f88406e5a55909c5aff5269a86a7a9531534f7da2e4c303d8a318a721c3c0c"
                                                "95956809532fcf0e2449a6b525b16aedf5aa0de657"
                                                "ba637b391aafd255");
    // A box is the nonce of 12 bytes, then the encrypted text of 64 bytes, then the tag of 16
    // bytes: 92 in all.
    const QByteArray box = QByteArray::fromHex("cafebabefacedbaddecaf888"
                                               "522dc1f099567d07f47f37a32a84427d643a8cdcbfe5c0c97598a2bd2555d1aa8cb08e4"
                                               "8590dbb3da7b08b1056828838c5f61e6393ba7a0a"
                                               "bcc9f662898015ad"
                                               "b094dac5d93471bdec1a502270e3cc6c");
    StoreCrypto store = crypto();
    EXPECT_FALSE(store.encrypt(text));
    ASSERT_TRUE(await(store.loadEncryptionKey(false)));
    EXPECT_EQ(store.decrypt(box), text);
    EXPECT_EQ(store.decrypt(*store.encrypt(text)), text);
    // Each call must use a new nonce, so the same text never gives the same box twice. Reusing a
    // nonce with one key would break GCM.
    EXPECT_NE(store.encrypt(text), store.encrypt(text));

    QByteArray touched = box;
    // Byte 20 lies behind the nonce, in the encrypted text. A single changed bit must make the tag
    // wrong.
    touched[20] = char(touched[20] ^ 1);
    EXPECT_FALSE(store.decrypt(touched));
    // Nonce and tag alone need 12 + 16 = 28 bytes, so 27 can't even hold an empty text.
    EXPECT_FALSE(store.decrypt(box.first(27)));
    EXPECT_EQ(store.decrypt(box), text);
}

TEST_F(StoreCryptoTest, NeverReplacesAnExistingKey)
{
    const QString junk = u"c2hvcnQ="_s;
    secrets.refusesWrites = true;
    // A new key that can't be stored mustn't be used: whatever it encrypted would be unreadable
    // after a restart.
    EXPECT_FALSE(await(crypto().loadEncryptionKey(false)));
    secrets.refusesWrites = false;
    secrets.secrets[u"NotesKey"_s] = junk;
    EXPECT_FALSE(await(crypto().loadEncryptionKey(false)));
    EXPECT_EQ(secrets.secrets[u"NotesKey"_s], junk);
    await(keychain.remove(u"NotesKey"_s));
    secrets.isLocked = true;
    // While the store is locked, nobody can tell whether a key exists, so none may be created.
    EXPECT_FALSE(await(crypto().loadEncryptionKey(false)));
    secrets.unlock();

    StoreCrypto first = crypto();
    ASSERT_TRUE(await(first.loadEncryptionKey(false)));
    KeychainManager afterRestart(secrets);
    StoreCrypto second(u"NotesKey"_s, {}, {}, afterRestart);
    ASSERT_TRUE(await(second.loadEncryptionKey(false)));
    // This works only if the second object loaded the stored key. With a key of its own, the tag
    // wouldn't match.
    EXPECT_EQ(second.decrypt(*first.encrypt("text")), "text");
}
