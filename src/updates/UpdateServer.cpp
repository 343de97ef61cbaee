/*
 * Downloads the manifest and then the package it names, both through open(), which insists on an
 * encrypted address and status 200. The manifest is parsed once it has arrived whole. The package
 * is collected in memory, hashed, checked against the manifest's signature and only then written,
 * so an error before that last step leaves nothing on the disk.
 */
#include "updates/UpdateServer.h"

#include "base/Ed25519.h"
#include "base/Files.h"
#include "base/http/Http.h"
#include "updates/UpdateError.h"

#include <QCryptographicHash>
#include <QStandardPaths>
#include <QUrl>

using namespace Qt::StringLiterals;
using enum UpdateError::Kind;

namespace {

// 4 MiB, or 4,194,304 bytes.
constexpr qsizetype maxManifestSize = 4 << 20;

Task<HttpReply> open(HttpRequest request, std::stop_token stop = {})
{
    if (QUrl(request.url).scheme() != "https"_L1)
        throw UpdateError(notEncrypted);
    HttpReply reply = co_await Http::open(std::move(request), std::move(stop));
    if (reply.status() != 200)
        throw UpdateError(serverError);
    co_return std::move(reply);
}

/// Rejects hidden files, too, because the Downloads folder may be the home folder.
QString fileNameIn(const QString& address)
{
    // The path is split while it's still encoded, so an encoded slash stays in the last part:
    // "a%2Fb.zip" becomes "a/b.zip", which the check below rejects.
    const QString name = QUrl::fromPercentEncoding(QUrl(address).path(QUrl::FullyEncoded).section(u'/', -1).toLatin1());
    const bool isPlain = std::ranges::none_of(name, [](QChar c) { return c == u'/' || c < u' '; });
    if (name.isEmpty() || name.startsWith(u'.') || !isPlain)
        throw UpdateError(badFileName);
    return name;
}

} // namespace

Task<UpdateInfo> UpdateServer::fetchManifest(UpdateSource source)
{
    HttpReply reply = co_await open(
        {.url = source.versionURL(), .idleLimit = 15s, .totalLimit = 30s, .certificateHash = source.certificateHash});
    QByteArray text;
    while (const std::optional<QByteArray> bytes = co_await reply.bytes()) {
        text += *bytes;
        // Checked after each piece, so an endless reply can't fill the memory.
        if (text.size() > maxManifestSize)
            throw UpdateError(invalidResponse);
    }
    co_return UpdateInfo::fromJson(text);
}

Task<SavedPackage> UpdateServer::fetchPackage(UpdateSource source, UpdateInfo update,
                                              std::function<void(double)> onProgress, std::stop_token stop)
{
    // A bad file name fails here, before anything is downloaded.
    const QString path =
        QStandardPaths::writableLocation(QStandardPaths::DownloadLocation) + u'/' + fileNameIn(update.downloadURL);
    HttpReply reply =
        co_await open({.url = update.downloadURL, .totalLimit = 600s, .certificateHash = source.certificateHash}, stop);
    // Text that isn't a number becomes 0, which turns off the progress reports.
    const double size = reply.headers().value("Content-Length").toDouble();

    QByteArray package;
    while (const std::optional<QByteArray> bytes = co_await reply.bytes()) {
        package += *bytes;
        if (size > 0 && !stop.stop_requested())
            onProgress(std::min(double(package.size()) / size, 1.0));
    }
    // Keeps a package that may be incomplete from being hashed and saved.
    if (stop.stop_requested())
        throw HttpError(HttpError::Kind::cancelled, {});

    const QByteArray hash =
        co_await onWorker([package] { return QCryptographicHash::hash(package, QCryptographicHash::Sha256).toHex(); });
    const bool isSigned = update.signature && !source.publicKey.isEmpty();
    // The signed text is the version, a line break and the hash in lowercase hex, such as "2.4", a
    // break and 64 digits. A signature for one version therefore doesn't fit another.
    if (isSigned && !Ed25519::verify(update.latest.toUtf8() + '\n' + hash,
                                     QByteArray::fromBase64(update.signature->toLatin1()), source.publicKey))
        throw UpdateError(wrongSignature);
    co_await onWorker([path, package] { writeFile(path, package); });
    co_return SavedPackage{path, isSigned};
}
