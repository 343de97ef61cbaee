/*
 * Tests the connection over HTTP against a scripted server. Tests queue answers in the order in
 * which the connection will ask for them, make a call, then check its outcome and the requests the
 * server recorded. Connecting uses up three answers: one for initialize, an empty 202 for the
 * notification after it, and the list of tools.
 */
#include "mcp/Calls.h"
#include "support/HttpServer.h"

using namespace Qt::StringLiterals;
using testing::HasSubstr;
using testing::StartsWith;

namespace {
QByteArray result(const QByteArray& members)
{
    return R"({"jsonrpc": "2.0", "id": 1, "result": {)" + members + "}}";
}

const QByteArray done = result(R"("content": [{"type": "text", "text": "done"}])");

struct MCPHTTPTransportTest : testing::Test
{
    HttpServer server;
    // The URL comes from the server, which must be declared first. The lowercase header tests that
    // a user's own value replaces the transport's, whatever the case of its name.
    MCPServerConfig config{.transportType = MCPTransportType::http,
                           .url = server.url() + u"/mcp"_s,
                           .headers = {{u"content-type"_s, u"own"_s}}};

    void answerHandshake(const QByteArray& session)
    {
        server.answer("/mcp", result(R"("protocolVersion": "2025-06-18")"), 200, {{"Mcp-Session-Id", session}});
        server.answer("/mcp", "", 202);
    }

    Connection connected()
    {
        answerHandshake("one");
        server.answer("/mcp", result(R"("tools": [{"name": "tool"}])"));
        return connectTo(config);
    }

    // Joins one header's values from all requests so far, oldest first. A request without the
    // header leaves an empty field, so "|one|one" means that only the first had none.
    std::string sent(const char* header) const
    {
        QByteArrayList values;
        for (const HttpServer::Request& request : server.requests())
            values << request.headers.value(header);
        return values.join('|').toStdString();
    }
};
} // namespace

TEST_F(MCPHTTPTransportTest, ReusesSessionsAndResumesEventStreams)
{
    const Connection connection = connected();
    EXPECT_EQ(sent("MCP-Session-Id"), "|one|one");
    // The client offers its newest version, then uses the older one that the server chose.
    EXPECT_EQ(sent("MCP-Protocol-Version"), "2025-11-25|2025-06-18|2025-06-18");
    EXPECT_EQ(sent("Content-Type"), "own|own|own");
    EXPECT_EQ(server.requests()[1].headers.value("Accept"), "application/json, text/event-stream");

    // The first event has an id but empty data, and the second mixes line endings and splits its
    // JSON over two data lines. It is a ping from the server, whose reply takes the 202 queued
    // below. The stream is never finished, so the call must return as soon as its result arrives.
    server.on("/mcp", 200, {{"Content-Type", "text/event-stream"}})
        .send("id: 1\ndata: \n\n: comment\r\ndata: {\"jsonrpc\": \"2.0\",\r\ndata: \"id\": 3, \"method\": "
              "\"ping\"}\r\n\r\n")
        .send("event: message\ndata: " + done + "\n\n");
    server.answer("/mcp", "", 202);
    EXPECT_EQ(call(connection, "tool"), "done");
    EXPECT_EQ(server.requests().back().body, R"({"id":3,"jsonrpc":"2.0","result":{}})");

    // This stream ends before the result. The client waits the 1 ms given by "retry" and resumes
    // with a GET that names the last event it saw.
    server.on("/mcp", 200, {{"Content-Type", "text/event-stream"}}).send("id: a7\nretry: 1\ndata: \n\n").finish();
    server.on("/mcp", 200, {{"Content-Type", "text/event-stream"}}).send("id: a8\ndata: " + done + "\n\n");
    EXPECT_EQ(call(connection, "tool"), "done");
    EXPECT_EQ(server.requests().back().method, "GET");
    EXPECT_EQ(server.requests().back().headers.value("Last-Event-ID"), "a7");

    // This request gets no answer, so the call can end only through disconnect().
    server.on("/mcp");
    auto waiting = connection->callTool(u"tool"_s, {});
    await(connection->disconnect());
    EXPECT_EQ(outcomeOf(std::move(waiting)), "MCP server is not connected");
}

TEST_F(MCPHTTPTransportTest, ReconnectsOnceWhenTheSessionExpires)
{
    const Connection connection = connected();
    server.answer("/mcp", "who?", 404);
    answerHandshake("two");
    server.answer("/mcp", done);
    EXPECT_EQ(call(connection, "tool"), "done");

    // A 400 may also mean a lost session, so it too leads to one new handshake. The second 400 is
    // then reported instead of starting another round.
    server.answer("/mcp", "who?", 400);
    answerHandshake("three");
    server.answer("/mcp", "bad", 400);
    EXPECT_EQ(call(connection, "tool"), "MCP transport error: HTTP 400: bad");
    // Each empty field is an initialize request, sent without the old session. Reconnecting takes
    // two requests, as the tools aren't listed again, and then the failed call is repeated.
    EXPECT_EQ(sent("MCP-Session-Id"), "|one|one|one||two|two|two||three|three");
}

TEST_F(MCPHTTPTransportTest, ReportsErrorsAndRefusesRedirects)
{
    const Connection connection = connected();
    server.answer("/mcp", "<html>Sign in</html>");
    EXPECT_THAT(call(connection, "tool"), StartsWith("MCP transport error: Failed to decode response: "));
    server.answer("/mcp", "unauthorized", 401);
    EXPECT_THAT(call(connection, "tool"),
                StartsWith("MCP transport error: HTTP 401: unauthorized\nThe server needs a valid key"));

    // This server would answer with a valid result, so following the redirect would show both in
    // the outcome and in its requests.
    HttpServer other;
    other.answer("/", done);
    server.answer("/mcp", "", 307, {{"Location", other.url().toUtf8()}});
    EXPECT_NE(call(connection, "tool"), "done");
    EXPECT_TRUE(other.requests().empty());

    const HttpServer untrusted(HttpServer::Encryption::selfSigned);
    config.url = untrusted.url();
    EXPECT_THAT(outcomeOf(std::make_shared<MCPServerConnection>(config)->connect()), HasSubstr("certificate"));
}
