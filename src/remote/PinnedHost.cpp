#include "remote/PinnedHost.h"

#include "base/Log.h"

using namespace Qt::StringLiterals;

Task<HttpResponse> PinnedHost::fetch(PairedHost host, HttpRequest request, std::stop_token stop)
{
    const QString expected = host.certFingerprintSHA256.toLower();
    request.url.prepend(host.baseURL().toString());
    request.certificateHash = expected.toUtf8();
    try {
        co_return co_await Http::fetch(std::move(request), std::move(stop));
    } catch (const HttpError& error) {
        if (error.kind != HttpError::Kind::certificate)
            throw;
        logLine(u"Quorin: TLS pin failed. actual=%1… expected=%2…"_s.arg(
            QString::fromLatin1(error.certificateHash.left(16)), expected.left(16)));
        throw HttpError(error.kind, qtTrId("remote.error.certificate"));
    }
}
