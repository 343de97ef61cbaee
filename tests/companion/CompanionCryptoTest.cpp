/*
 * Creates certificates and keys in a temporary folder and uses the openssl tool as an independent
 * reader. The fixture notes both fingerprints first; tests then damage, remove or exchange files
 * and ask the same object again. A different fingerprint means that the certificate was replaced.
 */
#include "companion/identity/CompanionCrypto.h"

#include "base/Files.h"
#include "base/process/Process.h"
#include "support/Await.h"

#include <gmock/gmock.h>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

class CompanionCryptoTest : public testing::Test
{
protected:
    QString path(const char* name) const { return folder.filePath(QString::fromLatin1(name)); }

    bool bundleOpens() const
    {
        return await(runProcess({u"openssl"_s,
                                 {u"pkcs12"_s, u"-in"_s, path("server.p12"), u"-noout"_s, u"-passin"_s,
                                  u"pass:Harbor-LanternGlass77"_s}}))
            .succeeded();
    }

    QTemporaryDir folder;
    CompanionCrypto crypto{folder.path()};
    // Asking for the fingerprints creates the files, so they exist before a test body runs. Both
    // members depend on crypto, and crypto on folder, so the order matters.
    const QString certificate = await(crypto.certFingerprint());
    const QString hostKey = await(crypto.ed25519HostPubkeyFingerprint());
};

TEST_F(CompanionCryptoTest, CreatesPrivateFilesReadableByOpenSSL)
{
    const ProcessResult result = await(runProcess(
        {u"openssl"_s, {u"x509"_s, u"-in"_s, path("server.crt"), u"-noout"_s, u"-sha256"_s, u"-fingerprint"_s}}));
    // OpenSSL prints pairs of digits separated by colons. The "=" and the line break make sure
    // that the whole fingerprint matches, not just a part.
    EXPECT_THAT(QByteArray(result.output).replace(":", "").toLower().toStdString(),
                testing::HasSubstr("=" + certificate.toStdString() + "\n"));
    EXPECT_TRUE(bundleOpens());
    for (const char* name : {"server.key", "server.p12", "host.ed25519"})
        EXPECT_FALSE(QFile::permissions(path(name)) & (QFile::ReadGroup | QFile::ReadOther)) << name;
}

TEST_F(CompanionCryptoTest, ReplacesTheCertificateOnlyIfNecessary)
{
    struct Case
    {
        const char* file;
        const char* content; ///< null if the file is missing
        bool isReplaced;
        bool isSetAside = false;
    };
    QString before = certificate;
    // Rows build on each other, as before moves on to the latest fingerprint. A damaged bundle is
    // made again from the existing certificate, while a missing key forces a new one. Of these
    // files, only the damaged certificate is set aside.
    for (const Case& row : {Case{"server.p12", "damaged", false},
                            {"cert-format.version", "rsa-v3\n", false},
                            {"cert-format.version", "ec-v2", true},
                            {"server.key", nullptr, true},
                            {"server.crt", "damaged", true, true}}) {
        SCOPED_TRACE(row.file);
        if (row.content)
            writeFile(path(row.file), row.content);
        else
            QFile::remove(path(row.file));
        const QString after = await(crypto.certFingerprint());
        EXPECT_EQ(after != std::exchange(before, after), row.isReplaced);
        EXPECT_EQ(wasSetAside(path(row.file)), row.isSetAside);
        EXPECT_TRUE(bundleOpens());
    }
    EXPECT_EQ(await(crypto.ed25519HostPubkeyFingerprint()), hostKey);
}

TEST_F(CompanionCryptoTest, RenewsCertificatesWithTheSameKey)
{
    const QByteArray key = readFile(path("server.key"));
    // Signs the certificate again with its own key but only 20 days of validity, so that loading
    // finds it close to expiry.
    await(runProcess({u"openssl"_s,
                      {u"x509"_s, u"-in"_s, path("server.crt"), u"-signkey"_s, path("server.key"), u"-days"_s, u"20"_s,
                       u"-out"_s, path("server.crt")}}));
    EXPECT_GT(await(crypto.loadIdentity()).localCertificate().expiryDate(), QDateTime::currentDateTime().addDays(700));
    EXPECT_EQ(readFile(path("server.key")), key);
    EXPECT_TRUE(bundleOpens());
}

TEST_F(CompanionCryptoTest, DoesNotReplaceUnreadableFiles)
{
    for (const char* name : {"server.key", "cert-format.version"}) {
        moveFile(path(name), path("away"));
        // A folder in place of the file exists but can't be read as one, even by root. That must
        // raise an error, since treating it as missing would replace the certificate.
        QDir().mkdir(path(name));
        EXPECT_THROW(await(crypto.loadIdentity()), FileError) << name;
        QDir().rmdir(path(name));
        moveFile(path("away"), path(name));
        EXPECT_EQ(await(crypto.certFingerprint()), certificate) << name;
    }
    // One byte short of an Ed25519 seed. Unlike a damaged certificate, the host key is left as it
    // is and reported.
    writeFile(path("host.ed25519"), QByteArray(31, 'k'));
    EXPECT_THROW(await(crypto.ed25519HostPubkeyFingerprint()), Error);
    EXPECT_EQ(readFile(path("host.ed25519")).size(), 31);
}
