/*
 * Checks how a connection reads answers, follows pages of tools and limits the size of arguments,
 * with a mock transport in place of a server. Answers must be set before connecting, because
 * connecting already asks for initialize and the tools. Outcomes are compared as text, whether a
 * call succeeds or fails.
 */
#include "mcp/Calls.h"
#include "mcp/MCPMockTransport.h"

#include <QJsonArray>

using namespace Qt::StringLiterals;

TEST(MCPServerConnectionTest, ReadsServerResponses)
{
    // Each case replaces the answer to one method, while the others keep the mock's working
    // defaults. A failed tool list doesn't fail the connection; it shows only when the tool is
    // called. One entry that isn't an object spoils the whole list, although the nameless tool in
    // the default list does no harm. Content of an unknown type still adds its text, and content
    // that can't be shown leaves a note with its type or address.
    const struct
    {
        QString method;
        QByteArray answer;
        std::string outcome;
    } cases[] = {
        {u"initialize"_s, R"("error": {"code": 1, "message": "too old"})", "MCP initialization failed: too old"},
        {u"initialize"_s, R"("result": null)", "MCP initialization failed: No result in initialize response"},
        {u"initialize"_s, R"("result": 5)", "MCP initialization failed: Invalid initialize result format"},
        {u"tools/list"_s, R"("error": {"code": 1, "message": "no"})", "MCP tool not found: tool"},
        {u"tools/list"_s, R"("result": {"tools": [{"name": "tool"}, 5]})", "MCP tool not found: tool"},
        {u"tools/call"_s, R"("error": {"code": 1, "message": "no"})", "MCP tool call failed: no"},
        {u"tools/call"_s, R"("result": [])", "MCP tool call failed: No result in tool call response"},
        {u"tools/call"_s, R"("result": {})", ""},
        {u"tools/call"_s,
         R"("result": {"content": [{"type": "text", "text": "a"}, {"type": "image", "text": "x"}, {"text": "x"},
                       {"type": "resource", "resource": {"text": "x"}}, {"type": "new", "text": "b"}]})",
         "a\nx\nb"},
        {u"tools/call"_s,
         R"("result": {"content": [{"type": "image", "data": "AA==", "mimeType": "image/png"},
                       {"type": "resource", "resource": {"uri": "file:///a.pdf", "blob": "AA=="}},
                       {"type": "resource_link", "uri": "file:///b.txt"}]})",
         "[Can't be shown here: image/png]\n[Can't be shown here: file:///a.pdf]\n"
         "[Can't be shown here: file:///b.txt, resource_link]"},
    };
    for (const auto& [method, answer, outcome] : cases) {
        const auto transport = std::make_shared<MCPMockTransport>();
        transport->answers[method] = answer;
        const auto connection = std::make_shared<MCPServerConnection>(MCPServerConfig(), transport);
        const std::string connected = outcomeOf(connection->connect());
        // A tool is called only if connecting worked; otherwise the connection's own error is the
        // outcome.
        EXPECT_EQ(connected == "done" ? call(connection, "tool") : connected, outcome) << answer.data();
    }
}

TEST(MCPServerConnectionTest, ReadsEveryPageOfToolsOnce)
{
    const auto transport = std::make_shared<MCPMockTransport>();
    transport->answers[u"tools/list"_s] = R"("result": {"tools": [{"name": "first"}], "nextCursor": "2"})";
    // The second page names itself as the next one. Reading must stop at a cursor it has already
    // followed, or it would never end.
    transport->answers[u"tools/list 2"_s] = R"("result": {"tools": [{"name": "second"}], "nextCursor": "2"})";
    const auto connection = std::make_shared<MCPServerConnection>(MCPServerConfig(), transport);
    await(connection->connect());
    EXPECT_EQ(connection->cachedTools().size(), 2);
    EXPECT_EQ(connection->cachedTools().last().name, u"second"_s);
}

TEST(MCPServerConnectionTest, RejectsOversizedArguments)
{
    const auto connection =
        std::make_shared<MCPServerConnection>(MCPServerConfig(), std::make_shared<MCPMockTransport>());
    await(connection->connect());
    const auto with = [&](const QJsonValue& value) { return call(connection, "tool", {{u"a"_s, value}}); };
    // The limit counts UTF-8 bytes, not characters: "é" takes two, so 5120 of them make exactly
    // 10240.
    EXPECT_EQ(with(QString(5120, u'é')), "called");
    EXPECT_EQ(with(QString(5121, u'é')), "MCP tool argument exceeds size limit (10240 bytes)");
    // Other values are limited by the whole arguments as compact JSON. The text {"a":[""]} takes
    // 10 bytes, so 51,190 letters reach exactly 51,200. The lower limit for strings doesn't apply
    // inside an array.
    EXPECT_EQ(with(QJsonArray{QString(51'190, u'x')}), "called");
    EXPECT_EQ(with(QJsonArray{QString(51'191, u'x')}), "MCP tool argument exceeds size limit (51200 bytes)");
}
