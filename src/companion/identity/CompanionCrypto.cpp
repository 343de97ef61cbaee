/*
 * Loads the server's certificate and host key from a folder, creates them if necessary, and
 * computes their fingerprints. `storedCertificate` decides whether the saved pair is kept, renewed
 * or replaced, and `loadOrCreateIdentity` brings the bundle into line with it and builds the TLS
 * configuration. File and key work runs on a worker, one call at a time through `m_turns`.
 * Otherwise, two first calls could each create a key, and one would overwrite the other.
 */
#include "companion/identity/CompanionCrypto.h"

#include "base/Ed25519.h"
#include "base/Files.h"
#include "base/Log.h"
#include "companion/CompanionFolder.h"
#include "companion/identity/ServerCertificate.h"
#include "config/Settings.h"

#include <QDir>
#include <QSslKey>

using namespace Qt::StringLiterals;

namespace {

const QString keyFile = u"server.key"_s;
const QString certificateFile = u"server.crt"_s;
const QString bundleFile = u"server.p12"_s;
const QString markerFile = u"cert-format.version"_s;
const QString hostKeyFile = u"host.ed25519"_s;
const QByteArray currentFormat = "rsa-v3";

ServerCertificate saved(const QDir& folder, const ServerCertificate& pair)
{
    writeFile(folder.filePath(keyFile), pair.key, ownerOnly);
    writeFile(folder.filePath(certificateFile), pair.certificate,
              ownerOnly | QFileDevice::ReadGroup | QFileDevice::ReadOther);
    // Written last: if the first creation stops halfway, there's no current marker, and the next
    // call makes a new pair.
    writeFile(folder.filePath(markerFile), currentFormat);
    return pair;
}

/// Returns nothing if a new key is needed. A certificate that expires soon is renewed with the same key, because paired
/// computers recognize this computer by its key.
std::optional<ServerCertificate> storedCertificate(const QDir& folder)
{
    // "nil" stands for an absent marker. It differs from the current format, so a fresh folder
    // takes the same path as an outdated one.
    const QByteArray format = readFileIfPresent(folder.filePath(markerFile)).value_or("nil").trimmed();
    if (format != currentFormat) {
        logLine(u"[Quorin] Cert format mismatch (stored=%1, current=%2) — regenerating."_s.arg(
            QString::fromUtf8(format), QString::fromUtf8(currentFormat)));
        return {};
    }
    const std::optional<QByteArray> key = readFileIfPresent(folder.filePath(keyFile));
    const std::optional<QByteArray> certificate = readFileIfPresent(folder.filePath(certificateFile));
    if (!key || !certificate)
        return {};
    if (const ServerCertificate pair{*key, *certificate}; pair.isUsablePair())
        return pair.expiresSoon() ? saved(folder, ServerCertificate::generate(pair.key)) : pair;
    // The caller is about to write a new pair under these names, so the unusable files are put out
    // of the way first.
    setAside(folder.filePath(keyFile));
    setAside(folder.filePath(certificateFile));
    return {};
}

QSslConfiguration loadOrCreateIdentity(const QDir& folder, const QString& password)
{
    const std::optional<ServerCertificate> existing = storedCertificate(folder);
    const ServerCertificate pair = existing ? *existing : saved(folder, ServerCertificate::generate());
    // Writes the bundle again if it's absent, doesn't open with the current password, or holds
    // another certificate, as after a renewal. An absent file is read as empty data, which `isIn`
    // rejects.
    if (!pair.isIn(readFileIfPresent(folder.filePath(bundleFile)).value_or(QByteArray()), password))
        writeFile(folder.filePath(bundleFile), pair.bundle(password), ownerOnly);

    QSslConfiguration identity;
    identity.setLocalCertificate(QSslCertificate(pair.certificate));
    identity.setPrivateKey(QSslKey(pair.key, QSsl::Rsa));
    // Qt's constructors don't throw for unreadable PEM data but return null objects, which would
    // otherwise show up only as failing handshakes.
    if (identity.localCertificate().isNull() || identity.privateKey().isNull())
        throw Error(qtTrId("companion.error.certificate"));
    // Clients prove their identity with tokens, so there's no need to load the system's certificate authorities for
    // each connection.
    identity.setPeerVerifyMode(QSslSocket::VerifyNone);
    identity.setCaCertificates({});
    return identity;
}

QByteArray loadOrCreateHostKey(const QDir& folder)
{
    if (const std::optional<QByteArray> saved = readFileIfPresent(folder.filePath(hostKeyFile)))
        return *saved;
    const QByteArray key = Ed25519::newPrivateKey();
    // Stored before it's returned, so that no fingerprint is given out for a key that couldn't be
    // saved.
    writeFile(folder.filePath(hostKeyFile), key, ownerOnly);
    return key;
}

QString fingerprint(const QByteArray& data)
{
    return QString::fromLatin1(QCryptographicHash::hash(data, QCryptographicHash::Sha256).toHex());
}

} // namespace

CompanionCrypto& CompanionCrypto::shared()
{
    static auto* const instance = new CompanionCrypto(companionFolder());
    return *instance;
}

Task<QSslConfiguration> CompanionCrypto::loadIdentity()
{
    const auto turn = co_await m_turns.turn();
    // The password is read in the capture, before the work moves to the worker, so the worker
    // doesn't touch the settings.
    co_return co_await onWorker([folder = m_folder, password = Settings::shared().mobileCompanionP12Password()] {
        return loadOrCreateIdentity(folder, password);
    });
}

Task<QString> CompanionCrypto::certFingerprint()
{
    // Takes no turn of its own: `loadIdentity` takes one, and would wait forever for a turn held
    // here.
    co_return fingerprint((co_await loadIdentity()).localCertificate().toDer());
}

Task<QString> CompanionCrypto::ed25519HostPubkeyFingerprint()
{
    // Needed even for a public key, because the first call may create the key file.
    const auto turn = co_await m_turns.turn();
    co_return fingerprint(
        co_await onWorker([folder = m_folder] { return Ed25519::publicKey(loadOrCreateHostKey(folder)); }));
}
