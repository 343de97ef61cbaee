/*
 * Times UpdateServer::fetchPackage against a shell pipeline, in three rounds that each run both
 * one after the other. A throwaway certificate must exist before the Python server starts, and the
 * package's hash must be known before the update can be signed, so the setup is strictly ordered.
 * The server keeps running beside the measurements until its stop source ends it.
 */
#include "base/Ed25519.h"
#include "base/process/Process.h"
#include "BenchApplication.h"
#include "support/Await.h"
#include "updates/UpdateServer.h"

#include <cstdio>
#include <QDir>
#include <QElapsedTimer>
#include <QFile>
#include <sys/resource.h>

using namespace Qt::StringLiterals;

// Downloads and checks a signed package of 500 MB from a local TLS server, compared with `curl` and then `sha256sum`.
namespace {

// Every path gets the same answer: 500 blocks of 1,000,000 zero bytes, which add up to the
// announced Content-Length.
const QString server = uR"(
import http.server, ssl
class Package(http.server.BaseHTTPRequestHandler):
    def do_GET(self):
        self.send_response(200); self.send_header('Content-Length', 500_000_000); self.end_headers()
        for _ in range(500): self.wfile.write(bytes(1_000_000))
    def log_message(self, *_): pass
server = http.server.HTTPServer(('127.0.0.1', 8443), Package)
tls = ssl.SSLContext(ssl.PROTOCOL_TLS_SERVER); tls.load_cert_chain('cert.pem', 'key.pem')
server.socket = tls.wrap_socket(server.socket, server_side=True)
server.serve_forever()
)"_s;

QByteArray shell(const QString& line)
{
    // A bare `cd` goes to the home folder, so the certificate, the key and the download land
    // there.
    return await(runProcess({u"sh"_s, {u"-c"_s, u"cd; "_s + line}})).output;
}

} // namespace

/// Needs port 8443, so run it under tests/support/with-network.
int main(int argc, char* argv[])
{
    const BenchApplication application(argc, argv);
    const QByteArray certificate = shell(u"openssl req -x509 -newkey rsa:2048 -nodes -subj /CN=a -keyout key.pem -out "
                                         "cert.pem && openssl x509 -in cert.pem -outform DER | sha256sum"_s);
    std::stop_source end;
    Task<ProcessResult> serving =
        runProcess({u"env"_s, {u"-C"_s, QDir::homePath(), u"python3"_s, u"-c"_s, server}}, {}, end.get_token());
    const QString address = u"https://127.0.0.1:8443/quorin.deb"_s;
    // The retries cover the time until Python listens, and -k accepts the self-signed certificate.
    const QString plain =
        u"curl -sk --noproxy '*' --retry 9 --retry-connrefused -o plain %1 && sha256sum plain; rm plain"_s;
    // This untimed run also waits for the server. sha256sum prints 64 hex digits before the file
    // name, and only those are signed.
    const QByteArray hash = shell(plain.arg(address)).left(64);

    const QByteArray key = Ed25519::newPrivateKey();
    const UpdateInfo update{.latest = u"2"_s,
                            .downloadURL = address,
                            .signature = QString::fromLatin1(Ed25519::sign("2\n" + hash, key).toBase64())};
    const UpdateSource source{{}, Ed25519::publicKey(key), certificate.left(64)};
    for (int round = 0; round < 3; ++round) {
        QElapsedTimer time;
        time.start();
        shell(plain.arg(address));
        // restart() returns the time so far and begins again at zero, so the two measurements
        // don't overlap.
        const qint64 theirs = time.restart();
        QFile::remove(await(UpdateServer::fetchPackage(source, update, [](double) {}, {})).path);
        const qint64 ours = time.elapsed();
        rusage usage{};
        // ru_maxrss is a peak in KiB over the life of this process, so it can't fall from round to
        // round. RUSAGE_SELF leaves out curl and the server.
        getrusage(RUSAGE_SELF, &usage);
        printf("%lld ms against %lld ms, %.2f times; at most %ld MB of memory\n", ours, theirs,
               double(ours) / double(theirs), usage.ru_maxrss / 1024);
    }
    // The server loops forever, so awaiting it without this request would never return.
    end.request_stop();
    await(std::move(serving));
}
