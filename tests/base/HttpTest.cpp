/*
 * Tests the HTTP client against local servers: what it sends, how it splits replies into lines,
 * and how it handles failures, redirects, certificates, cancellation and open connections. A test
 * usually tells an HttpServer what to answer for a path, runs a request with await(), and then
 * checks the reply and the requests that the server has recorded. errorOf() does the same for
 * requests that should fail, and allLines() reads a reply line by line. The program also defines
 * its own getaddrinfo(), so that a test can hold up a name lookup.
 */
#include "base/http/Http.h"
#include "support/Await.h"
#include "support/HttpServer.h"
#include "support/ReservedPort.h"

#include <dlfcn.h>
#include <gmock/gmock.h>
#include <netdb.h>
#include <QProcess>
#include <QTcpServer>
#include <QTcpSocket>
#include <semaphore>

using namespace Qt::StringLiterals;
using Kind = HttpError::Kind;
using Encryption = HttpServer::Encryption;
using testing::ElementsAre;

namespace {
// Set by the thread that looks up the name and read by the test, so it has to be atomic.
std::atomic<bool> isLookingUp = false;
// Starts at zero, so the lookup blocks until the test releases it.
std::binary_semaphore nameServerAnswers(0);
} // namespace

/// Replaces the system's function, and lets the name slow.invalid wait.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** result)
{
    if (name && QByteArrayView(name) == "slow.invalid") {
        // The wait is limited, so a test that fails before the release can't block the program for
        // good.
        isLookingUp = true;
        (void)nameServerAnswers.try_acquire_for(10s);
        isLookingUp = false;
    }
    // RTLD_NEXT skips the definition in this program and finds the system's. The static variable
    // makes this happen once, even if several threads look up names at the same time.
    static const auto original = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    return original(name, service, hints, result);
}

namespace {
/// The error that ends the task. The test fails if there's none.
template <typename T> HttpError errorOf(Task<T> task)
{
    try {
        await(std::move(task));
    } catch (const HttpError& error) {
        return error;
    }
    // Records the failure but doesn't leave the function, so there still has to be a return value.
    ADD_FAILURE() << "no error";
    return HttpError(Kind(-1), {});
}

// Takes the request by value, because a coroutine keeps its parameters while it's suspended. A
// reference to the caller's temporary could be dangling by then.
Task<QList<QByteArray>> allLines(HttpRequest request)
{
    HttpReply reply = co_await Http::open(request);
    QList<QByteArray> lines;
    // Tests the optional and not its content, so an empty line doesn't end the loop.
    while (const auto line = co_await reply.line())
        lines.append(*line);
    co_return lines;
}
} // namespace

TEST(HttpTest, SendsRequestsWithoutExtraHeaders)
{
    HttpServer server;
    // The request below asks for "/a b", which has to arrive in this encoded form.
    server.answer("/a%20b", "done", 201, {{"X-Answer", "yes"}});

    const QByteArray body(2'000'000, 'x'); // so long that libcurl first asks whether it may send it
    const HttpResponse response = await(Http::fetch({.method = "POST",
                                                     .url = server.url() + u"/a b?q=1"_s,
                                                     .headers = {{"x-key", "secret"}, {"Empty", ""}},
                                                     .body = body}));
    EXPECT_EQ(response.status, 201);
    // The server sent X-Answer, so the case of a header's name mustn't matter here.
    EXPECT_EQ(response.headers.value("x-answer"), "yes");
    EXPECT_EQ(response.body, "done");

    await(Http::fetch({.method = "DELETE", .url = server.url() + u"/a%20b"_s}));
    const QByteArray host = server.url().mid(7).toLatin1();
    const auto& [post, remove] = std::tie(server.requests()[0], server.requests()[1]);
    EXPECT_EQ(post.method + ' ' + post.path + '?' + post.query, "POST /a%20b?q=1");
    // Compares the whole list in order, so a header that libcurl adds by itself, such as Accept or
    // Expect, fails the test. The header with an empty value needs care as well, because libcurl
    // takes a name with nothing after the colon as a request to leave that header out.
    EXPECT_THAT(post.headers, ElementsAre(std::pair("Host", host), std::pair("x-key", "secret"), std::pair("Empty", ""),
                                          std::pair("Content-Length", "2000000")));
    EXPECT_EQ(post.body, body);
    EXPECT_EQ(remove.method, "DELETE");
    EXPECT_THAT(remove.headers, ElementsAre(std::pair("Host", host)));
}

TEST(HttpTest, ReassemblesSplitLines)
{
    // The pieces are cut at awkward places. In the third case, "\r" and "\n" arrive separately,
    // and the text "one\r\n\r\n\ntwo" gives two empty lines in the middle, as both line endings
    // count. In the fourth, the cut goes through the two bytes of "ü". A last line without a line
    // ending still counts if the reply ends properly.
    const struct
    {
        QList<QByteArray> pieces;
        QList<QByteArray> lines;
    } cases[] = {
        {{}, {}},
        {{"one\ntwo\n"}, {"one", "two"}},
        {{"one\r", "\n\r\n\ntwo"}, {"one", "", "", "two"}},
        {{"gr\xc3", "\xbc\xc3\x9f", "e\n"}, {"grüße"}},
        {{QByteArray(3'000'000, 'x'), "y\nz"}, {QByteArray(3'000'000, 'x') + 'y', "z"}},
    };
    HttpServer server;
    for (const auto& [pieces, lines] : cases) {
        HttpServer::Answer& answer = server.on("/");
        // The pauses make it likely that the client receives each piece on its own.
        for (const QByteArray& piece : pieces)
            answer.send(piece).pause(2ms);
        answer.finish();
        EXPECT_EQ(await(allLines({.url = server.url()})), lines);
    }
    EXPECT_EQ(server.connectionCount(), 1) << "should reuse the connection";
}

TEST(HttpTest, ClassifiesFailures)
{
    const ReservedPort refusing;
    HttpServer server;
    HttpServer other;
    HttpServer encrypted(Encryption::selfSigned);
    const QString url = server.url();
    // Has no answer, so the client waits until its idle limit is reached.
    server.on("/silent");
    // Announces nine bytes but sends four. The next path does the same within a chunk, after a
    // complete one.
    server.on("/half").sendRaw("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhalf").breakOff();
    server.on("/chunk").send("whole\n").sendRaw("9\r\nhalf").breakOff();
    server.on("/nothing").breakOff();
    server.on("/garbage").sendRaw("SSH-2.0-OpenSSH_9.2\r\n").breakOff();
    // The other server must never be contacted. The redirects to it are refused because the
    // request has a header or a body of its own, or because it's tied to a certificate.
    server.answer("/elsewhere", "", 307, {{"Location", other.url().toLatin1()}});
    server.answer("/circle", "", 302, {{"Location", "/circle"}});
    encrypted.answer("/", "", 302, {{"Location", other.url().toLatin1()}});
    // Sends a byte about every 10 ms for ten seconds. This is never idle for long, so it takes the
    // total limit to end the request.
    HttpServer::Answer& endless = server.on("/endless");
    for (int i = 0; i < 1000; ++i)
        endless.send("x").pause(10ms);

    // Some requests are wrong in themselves. In localhost:11434, the part before the colon is read
    // as the scheme. A line break in a header's value would add another header to the request. A
    // certificate hash together with a plain http URL must be an error, because without encryption
    // there's no certificate to compare.
    const struct
    {
        HttpRequest request;
        Kind kind;
        const char* text = "";
    } cases[] = {
        {{.url = refusing.url()}, Kind::connection, "refused"},
        {{.url = u"http://name.invalid"_s}, Kind::connection, "connection"},
        {{.url = url + u"/silent"_s, .idleLimit = 50ms}, Kind::timedOut, "timed out"},
        {{.url = url + u"/endless"_s, .totalLimit = 100ms}, Kind::timedOut, "timed out"},
        {{.url = url + u"/half"_s}, Kind::interrupted, "connection"},
        {{.url = url + u"/chunk"_s}, Kind::interrupted, "connection"},
        {{.url = url + u"/nothing"_s}, Kind::interrupted, "connection"},
        {{.url = url + u"/garbage"_s}, Kind::invalidAnswer},
        {{.url = url + u"/circle"_s}, Kind::redirected},
        {{.url = url + u"/elsewhere"_s, .headers = {{"x-key", "secret"}}}, Kind::redirected},
        {{.method = "POST", .url = url + u"/elsewhere"_s, .body = "secret"}, Kind::redirected},
        {{.url = encrypted.url(), .certificateHash = encrypted.certificateHash()}, Kind::redirected},
        {{.url = encrypted.url()}, Kind::certificate},
        {{.url = encrypted.url(), .certificateHash = QByteArray(64, '0')}, Kind::certificate},
        {{.url = url, .certificateHash = encrypted.certificateHash()}, Kind::certificate},
        {{.url = url, .certificateHash = ""}, Kind::certificate},
        {{.url = u"localhost:11434"_s}, Kind::badRequest},
        {{.url = u"file:///etc/passwd"_s}, Kind::badRequest},
        {{.url = url, .headers = {{"x-key", "secret\r\nx-other: 1"}}}, Kind::badRequest},
    };
    for (const auto& [request, kind, text] : cases) {
        const HttpError error = errorOf(Http::fetch(request));
        EXPECT_EQ(error.kind, kind) << request.url.toStdString() << ": " << error.what();
        EXPECT_THAT(error.what(), testing::HasSubstr(text));
    }
    EXPECT_TRUE(other.requests().empty());
    // The one request is the redirected one. With a missing or wrong hash, the connection fails
    // before a request is sent.
    EXPECT_EQ(encrypted.requests().size(), 1u);
}

TEST(HttpTest, TimesOutWhenConnecting)
{
    // The second round begins with a successful request, so the client may still hold an open
    // connection when the server falls asleep. Both rounds must end with the same error.
    for (const bool wasAwake : {false, true}) {
        QTcpServer server;
        server.setListenBacklogSize(0);
        ASSERT_TRUE(server.listen(QHostAddress::LocalHost));
        const QString url = u"http://127.0.0.1:%1"_s.arg(server.serverPort());
        bool isAsleep = false;
        QObject::connect(&server, &QTcpServer::newConnection, &server, [&] {
            QTcpSocket* const known = server.nextPendingConnection();
            QObject::connect(known, &QTcpSocket::readyRead, known, [&isAsleep, known] {
                known->readAll();
                // A client that reuses its old connection loses it here. It then has to connect
                // again and meets the full queue.
                if (isAsleep)
                    known->abort();
                else
                    known->write("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
            });
        });
        if (wasAwake)
            await(Http::fetch({.url = url}));

        // If the queue of connections is full, there's no response to the next one.
        isAsleep = true;
        server.pauseAccepting();
        // Fills the queue. The system completes this connection by itself, although the server
        // doesn't accept it.
        QTcpSocket first;
        first.connectToHost(QHostAddress::LocalHost, server.serverPort());
        ASSERT_TRUE(first.waitForConnected());
        // Reaching the connect limit counts as a failed connection and not as timedOut, which is
        // for the idle and total limits.
        const HttpError error = errorOf(Http::fetch({.url = url, .connectLimit = 50ms}));
        EXPECT_EQ(error.kind, Kind::connection) << wasAwake;
        EXPECT_THAT(error.what(), testing::HasSubstr("connect"));
    }
}

TEST(HttpTest, ReadsDataReceivedBeforeADisconnect)
{
    HttpServer server;
    server.on("/").send("one\ntwo\nthr").breakOff();
    HttpReply reply = await(Http::open({.url = server.url()}));
    // Waits for the disconnect before reading, so both lines must come from data that was already
    // received. The unfinished "thr" is reported as an interruption, not as a last line.
    EXPECT_TRUE(server.waitUntilDisconnected());
    EXPECT_EQ(await(reply.line()), "one");
    EXPECT_EQ(await(reply.line()), "two");
    EXPECT_EQ(errorOf(reply.line()).kind, Kind::interrupted);
}

TEST(HttpTest, CancelsRequestsImmediately)
{
    HttpServer server;
    server.on("/silent");
    server.on("/stream").send("one\ntwo\n");

    // Starts a request, waits until it has got as far as untilThen() demands, and stops it. The
    // calls below do so right after the start, during the TLS handshake and while waiting for an
    // answer.
    const auto stopped = [](HttpRequest request, auto untilThen) {
        std::stop_source stop;
        // The request must make progress before it's awaited, or untilThen() would wait in vain.
        auto task = Http::fetch(request, stop.get_token());
        untilThen();
        stop.request_stop();
        EXPECT_EQ(errorOf(std::move(task)).kind, Kind::cancelled) << request.url.toStdString();
    };
    stopped({.url = server.url()}, [] {});
    // If a server doesn't speak TLS, the handshake never ends.
    stopped({.url = server.url().replace(u"http"_s, u"https"_s)},
            [&] { ASSERT_TRUE(waitUntil([&] { return server.connectionCount() != 0; })); });
    stopped({.url = server.url() + u"/silent"_s}, [&] { EXPECT_TRUE(server.waitForRequests(1)); });

    std::stop_source stop;
    HttpReply reply = await(Http::open({.url = server.url() + u"/stream"_s}, stop.get_token()));
    EXPECT_EQ(await(reply.line()), "one");
    // The second line was sent together with the first, but after the stop the reader gets the
    // cancellation instead.
    stop.request_stop();
    EXPECT_EQ(errorOf(reply.line()).kind, Kind::cancelled);
    EXPECT_EQ(errorOf(Http::fetch({.url = server.url()}, stop.get_token())).kind, Kind::cancelled);

    EXPECT_TRUE(server.waitUntilDisconnected());
    // These are /silent and /stream. The request that was stopped at once, the unfinished
    // handshake and the request with the used token never arrived.
    EXPECT_EQ(server.requests().size(), 2u);
}

TEST(HttpTest, CancelsRequestsDuringDNSLookups)
{
    std::stop_source stop;
    auto task = Http::fetch({.url = u"http://slow.invalid"_s}, stop.get_token());
    ASSERT_TRUE(waitUntil([] { return isLookingUp.load(); }));
    stop.request_stop();
    EXPECT_EQ(errorOf(std::move(task)).kind, Kind::cancelled);
    // The lookup still hangs, so the cancellation can't have waited for it. This has to be checked
    // before the release.
    EXPECT_TRUE(isLookingUp);
    nameServerAnswers.release();
}

TEST(HttpTest, DisconnectsWhenAReplyIsDropped)
{
    HttpServer server;
    server.on("/").send("one\n");
    auto reply = std::make_unique<HttpReply>(await(Http::open({.url = server.url()})));
    EXPECT_EQ(await(reply->line()), "one");

    QProcess child; // must not inherit the connection
    // A child that held a copy of the socket would keep the connection open, and the server
    // wouldn't notice the disconnect.
    child.start(u"sleep"_s, {u"60"_s});
    EXPECT_TRUE(child.waitForStarted());
    // This read is still pending when the reply is destroyed. It must end with an error and not
    // wait forever.
    auto waiting = reply->line();
    reply.reset();
    EXPECT_EQ(errorOf(std::move(waiting)).kind, Kind::cancelled);
    EXPECT_TRUE(server.waitUntilDisconnected());
    child.kill();
    child.waitForFinished();
}

TEST(HttpTest, AppliesBackpressureForSlowReaders)
{
    HttpServer server;
    const QByteArray body(20'000'000, 'x');
    server.answer("/", body);
    constexpr auto idleLimit = 100ms;
    HttpReply reply = await(Http::open({.url = server.url(), .idleLimit = idleLimit}));
    // Nothing is read for three times the idle limit. The client itself holds up the transfer
    // meanwhile, so this time mustn't count as idleness of the server.
    await(sleepFor(3 * idleLimit));
    const QByteArray first = *await(reply.bytes());
    // Less than a tenth of the body may pile up in the client. What bytes() has returned isn't
    // part of body() any more, so the two sizes add up to the whole.
    EXPECT_LT(first.size(), 2'000'000);
    EXPECT_EQ(first.size() + await(reply.body()).size(), body.size());
}

TEST(HttpTest, AcceptsOnlyThePinnedCertificate)
{
    HttpServer server(Encryption::selfSigned);
    server.answer("/", "hello");
    const HttpRequest request{.url = server.url(), .certificateHash = server.certificateHash()};
    EXPECT_EQ(await(Http::fetch(request)).body, "hello");
    EXPECT_EQ(await(Http::fetch(request)).body, "hello");
    EXPECT_EQ(server.connectionCount(), 1);

    // The connection is still open, but it was made for another certificate.
    EXPECT_EQ(errorOf(Http::fetch({.url = server.url(), .certificateHash = QByteArray(64, '0')})).kind,
              Kind::certificate);
    // The attempt with the wrong hash failed before its request was sent.
    EXPECT_EQ(server.requests().size(), 2u);
}

TEST(HttpTest, FollowsSafeRedirects)
{
    HttpServer server;
    HttpServer other;
    // Status 307 keeps the method and the body. The redirect stays on the same server, so the
    // header may go along too, and the handler returns "1" and "2" joined together.
    server.answer("/mcp", "", 307, {{"Location", "/mcp/"}});
    server.answer("/mcp/",
                  [](const HttpServer::Request& request) { return request.headers.value("x-key") + request.body; });
    // Leads to another server, which is allowed here because the request has no headers, body or
    // certificate hash.
    server.answer("/download", "", 302, {{"Location", other.url().toLatin1() + "/file"}});
    other.answer("/file", "data");

    EXPECT_EQ(await(Http::fetch(
                        {.method = "POST", .url = server.url() + u"/mcp"_s, .headers = {{"x-key", "1"}}, .body = "2"}))
                  .body,
              "12");
    const HttpResponse file = await(Http::fetch({.url = server.url() + u"/download"_s}));
    EXPECT_EQ(file.status, 200);
    EXPECT_EQ(file.body, "data");
}

TEST(HttpTest, DropsConnectionsWhenTheNetworkChanges)
{
    HttpServer server;
    server.answer("/", "hello");
    await(Http::fetch({.url = server.url()}));
    await(Http::fetch({.url = server.url()}));
    EXPECT_EQ(server.connectionCount(), 1);
    // The first two requests share a connection. One made in the old network could be dead without
    // notice, so the third request has to open another.
    Http::noteNetworkChange();
    await(Http::fetch({.url = server.url()}));
    EXPECT_EQ(server.connectionCount(), 2);
}

TEST(HttpTest, RunsRequestsConcurrently)
{
    HttpServer server;
    server.answer("/", [](const HttpServer::Request& request) { return request.query; });
    std::vector<Task<HttpResponse>> tasks;
    // Starts all requests before awaiting the first. Each one gets its own number back, so
    // mixed-up replies would show.
    for (int i = 0; i < 40; ++i)
        tasks.push_back(Http::fetch({.url = server.url() + u"?%1"_s.arg(i)}));
    for (int i = 0; i < 40; ++i)
        EXPECT_EQ(await(std::move(tasks[size_t(i)])).body, QByteArray::number(i));
}

TEST(HttpTest, BypassesTheProxyForLocalRequests)
{
    HttpServer proxy;
    HttpServer local;
    // A proxy is sent the complete URL in place of a path. The name can't be resolved, so an
    // answer proves that the proxy was used.
    proxy.answer("http://name.invalid/", "through the proxy");
    local.answer("/", "direct");
    qputenv("http_proxy", proxy.url().toLatin1());
    EXPECT_EQ(await(Http::fetch({.url = u"http://name.invalid/"_s})).body, "through the proxy");
    EXPECT_EQ(await(Http::fetch({.url = local.url()})).body, "direct");
    // The variable applies to the whole process and would affect later tests.
    qunsetenv("http_proxy");
}
