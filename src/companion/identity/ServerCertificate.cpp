/*
 * Creates, checks and bundles a self-signed RSA certificate with OpenSSL. The key and the
 * certificate are stored as PEM text and parsed again whenever OpenSSL needs them. While creating
 * something, `require` turns a failure into an exception. The checks `isUsablePair` and `isIn`
 * return false instead and clear OpenSSL's error queue, so that a later call doesn't report their
 * errors.
 */
#include "companion/identity/ServerCertificate.h"

#include "base/OpenSSL.h"
#include "base/OpenSSLError.h"

#include <openssl/err.h>
#include <openssl/pem.h>
#include <openssl/pkcs12.h>
#include <openssl/x509v3.h>
#include <QRandomGenerator>
#include <QScopeGuard>

using namespace OpenSSL;

namespace {

using Buffer = Owned<BIO, BIO_free>;
using Bundle = Owned<PKCS12, PKCS12_free>;
using Certificate = Owned<X509, X509_free>;
using Key = Owned<EVP_PKEY, EVP_PKEY_free>;

constexpr char commonName[] = "Quorin Companion";
// Together with the 30 days in `expiresSoon`, this makes a certificate due for renewal from day
// 700 on.
constexpr int daysValid = 730;
// "hash" is computed from the certificate's public key, so the key must be set before these are
// added.
constexpr std::pair<int, const char*> extensions[] = {
    {NID_subject_key_identifier, "hash"},
    {NID_basic_constraints, "critical,CA:TRUE"},
    {NID_subject_alt_name, "DNS:localhost,IP:127.0.0.1"},
    {NID_ext_key_usage, "serverAuth"},
    {NID_key_usage, "digitalSignature,keyEncipherment"},
};

void require(bool hasSucceeded)
{
    if (!hasSucceeded)
        throw OpenSSLError(qtTrId("companion.error.certificate"));
}

Buffer readBuffer(const QByteArray& data)
{
    // The buffer refers to the data without copying it, so `data` must outlive it.
    return Buffer(BIO_new_mem_buf(data.constData(), int(data.size())));
}

/// Returns what an OpenSSL function writes into a buffer.
QByteArray writtenBytes(auto write, auto... arguments)
{
    const Buffer buffer(BIO_new(BIO_s_mem()));
    require(write(buffer.get(), arguments...) == 1);
    char* data = nullptr;
    const long size = BIO_get_mem_data(buffer.get(), &data);
    // `data` points into the buffer's own memory, so it's copied before the buffer is freed.
    return QByteArray(data, size);
}

Key readKey(const QByteArray& pem)
{
    char noPassword[] = ""; // without a password, OpenSSL would ask for one on the terminal
    return Key(PEM_read_bio_PrivateKey(readBuffer(pem).get(), nullptr, nullptr, noPassword));
}

Certificate readCertificate(const QByteArray& pem)
{
    return Certificate(PEM_read_bio_X509(readBuffer(pem).get(), nullptr, nullptr, nullptr));
}

} // namespace

ServerCertificate ServerCertificate::generate(const QByteArray& pem)
{
    // An empty `pem` means a new key. Otherwise, the new certificate is made for the given key,
    // and an unreadable one is rejected below.
    const Key key = pem.isEmpty() ? Key(EVP_RSA_gen(2048)) : readKey(pem);
    const Certificate owned(X509_new());
    require(key && owned);
    X509* const certificate = owned.get();
    X509_NAME* const name = X509_get_subject_name(certificate);
    // The order matters: the issuer is a copy of the subject name, so the common name must be
    // added first. The random serial number distinguishes a renewed certificate from its
    // predecessor.
    require(X509_set_version(certificate, X509_VERSION_3) &&
            ASN1_INTEGER_set_uint64(X509_get_serialNumber(certificate), QRandomGenerator::system()->generate64()) &&
            X509_gmtime_adj(X509_getm_notBefore(certificate), 0) &&
            X509_time_adj_ex(X509_getm_notAfter(certificate), daysValid, 0, nullptr) &&
            X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, bytes(commonName), -1, -1, 0) &&
            X509_set_issuer_name(certificate, name) && X509_set_pubkey(certificate, key.get()));
    X509V3_CTX context{};
    X509V3_set_ctx(&context, certificate, certificate, nullptr, nullptr, 0);
    for (const auto& [type, value] : extensions) {
        const Owned<X509_EXTENSION, X509_EXTENSION_free> extension(X509V3_EXT_conf_nid(nullptr, &context, type, value));
        // The certificate takes a copy, so `extension` still frees its own object.
        require(extension && X509_add_ext(certificate, extension.get(), -1));
    }
    // Signing comes last because the signature covers everything set above. The function returns
    // the signature's size, or 0 on failure.
    require(X509_sign(certificate, key.get(), EVP_sha256()) > 0);
    // No cipher is passed, so the key is written unencrypted, and whoever stores it must restrict
    // the file's permissions.
    return {writtenBytes(PEM_write_bio_PrivateKey, key.get(), nullptr, nullptr, 0, nullptr, nullptr),
            writtenBytes(PEM_write_bio_X509, certificate)};
}

bool ServerCertificate::isUsablePair() const
{
    const QScopeGuard forgetErrors(ERR_clear_error);
    const Key parsedKey = readKey(key);
    const Certificate parsed = readCertificate(certificate);
    // The first check compares the public keys, and the second verifies the certificate's
    // signature with its own key. Neither runs if parsing failed.
    return parsedKey && parsed && X509_check_private_key(parsed.get(), parsedKey.get()) == 1 &&
           X509_verify(parsed.get(), parsedKey.get()) == 1;
}

bool ServerCertificate::expiresSoon() const
{
    time_t inAMonth = ::time(nullptr) + 30 * 24 * 60 * 60;
    // The result is 0 if the date can't be read, which also counts as expiring soon. Call this
    // only for a certificate that parses, as `isUsablePair` ensures.
    return X509_cmp_time(X509_get0_notAfter(readCertificate(certificate).get()), &inAMonth) <= 0;
}

QByteArray ServerCertificate::bundle(const QString& password) const
{
    // The zeros select OpenSSL's default algorithms and iteration counts.
    const Bundle bundle(PKCS12_create(password.toUtf8().constData(), commonName, readKey(key).get(),
                                      readCertificate(certificate).get(), nullptr, 0, 0, 0, 0, 0));
    require(bundle != nullptr);
    return writtenBytes(i2d_PKCS12_bio, bundle.get());
}

bool ServerCertificate::isIn(const QByteArray& bundle, const QString& password) const
{
    const QScopeGuard forgetErrors(ERR_clear_error);
    const Bundle parsed(d2i_PKCS12_bio(readBuffer(bundle).get(), nullptr));
    EVP_PKEY* foundKey = nullptr;
    X509* foundCertificate = nullptr;
    if (!parsed || !PKCS12_parse(parsed.get(), password.toUtf8().constData(), &foundKey, &foundCertificate, nullptr))
        return false;
    // `PKCS12_parse` hands over ownership of both objects, so they're wrapped before anything else
    // happens.
    const Key bundledKey(foundKey);
    const Certificate bundled(foundCertificate);
    // Comparing the key wouldn't be enough: a renewed certificate has the same key, but the bundle
    // still holds the old certificate.
    return bundledKey && bundled && X509_cmp(bundled.get(), readCertificate(certificate).get()) == 0;
}
