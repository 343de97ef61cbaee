/*
 * Measures how fast `OllamaService` delivers a streamed reply of many small pieces, relative to
 * reading the same kind of reply as raw bytes. A blocking server on a thread of its own writes
 * each piece as a separate HTTP chunk, and both readers fetch from it in turn. The count of pieces
 * is checked, so a run that loses some reports an error.
 */
#include "ai/backends/ollama/OllamaService.h"
#include "base/http/Http.h"
#include "support/Await.h"
#include "Timing.h"

#include <benchmark/benchmark.h>
#include <QTcpServer>
#include <QTcpSocket>
#include <thread>

using namespace Qt::StringLiterals;

namespace {
constexpr int pieceCount = 10'000;

/// A frame like Ollama's, in its own HTTP chunk.
QByteArray chunk(const QByteArray& members)
{
    const QByteArray frame = R"({"model":"llama3.2","created_at":"2025-01-01T12:00:00.123456789Z",)" + members + "}\n";
    // An HTTP chunk starts with its length in hexadecimal, so a frame of 100 bytes would begin
    // with 64.
    return QByteArray::number(frame.size(), 16) + "\r\n" + frame + "\r\n";
}

/// Sends each piece separately. Requests for information about the model get an empty reply.
void answer(QTcpSocket& client)
{
    QByteArray request;
    // The request counts as complete when the JSON body's closing brace has arrived. The loop also
    // ends if no more data comes.
    while (!request.endsWith('}') && client.waitForReadyRead())
        request += client.readAll();
    client.write("HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\nConnection: close\r\n\r\n");
    const int count = request.startsWith("POST /api/show") ? 0 : pieceCount;
    for (int i = 0; i < count; ++i) {
        client.write(chunk(R"("response":" word","done":false)"));
        // Pushes the piece to the socket now instead of letting it collect with others in Qt's
        // buffer.
        client.flush();
    }
    // The chunk of length 0 ends the body.
    client.write(chunk(R"("response":"","done":true,"done_reason":"stop")") + "0\r\n\r\n");
    client.disconnectFromHost();
    // Closing may already be complete, and only an open socket can be waited for. The wait lets
    // pending data leave before the caller destroys the socket.
    if (client.state() != QAbstractSocket::UnconnectedState)
        client.waitForDisconnected();
}

/// The server has its own thread and runs until the program ends.
QString startServer()
{
    // The thread refers to this local promise, so the function must not return before the port is
    // set. Waiting for the future ensures that.
    std::promise<quint16> port;
    std::thread([&port] {
        QTcpServer listener;
        // No port is given, so the system picks a free one.
        listener.listen(QHostAddress::LocalHost);
        port.set_value(listener.serverPort());
        while (listener.waitForNewConnection(-1)) {
            const std::unique_ptr<QTcpSocket> client(listener.nextPendingConnection());
            // Turns off the delay by which TCP gathers small writes into larger packets.
            client->setSocketOption(QAbstractSocket::LowDelayOption, 1);
            answer(*client);
        }
    }).detach();
    return u"http://127.0.0.1:%1"_s.arg(port.get_future().get());
}

Task<int> readPieces(QString url)
{
    OllamaService service(url, u"llama3.2"_s);
    OllamaStream stream = co_await service.streamText(u"Hello"_s, {.appType = TextFormat::rawPrompt});
    int count = 0;
    // The last frame has an empty response, so the count is 10,000 only if the service doesn't
    // pass that one on as a piece.
    while (const std::optional<QString> piece = co_await stream.piece())
        ++count;
    co_return count;
}

Task<> readBytes(QString url)
{
    HttpReply reply = co_await Http::open({.method = "POST", .url = url, .body = "{}"});
    while (const std::optional<QByteArray> bytes = co_await reply.bytes())
        benchmark::DoNotOptimize(bytes);
}

/// Reads a reply of 10,000 pieces. "raw" is the time divided by that for only reading its bytes.
void streamReply(benchmark::State& state)
{
    // The library can call this function several times, but the server starts just once.
    static const QString url = startServer();

    double own = 0;
    double raw = 0;
    for (auto _ : state) {
        raw += seconds([&] { await(readBytes(url)); });
        const double time = seconds([&] {
            if (await(readPieces(url)) != pieceCount)
                state.SkipWithError("pieces are missing");
        });
        // Only the service's time is reported, while the raw time serves for the ratio alone.
        state.SetIterationTime(time);
        own += time;
    }
    state.counters["raw"] = own / raw;
}
} // namespace

BENCHMARK(streamReply)->UseManualTime()->Unit(benchmark::kMillisecond);
