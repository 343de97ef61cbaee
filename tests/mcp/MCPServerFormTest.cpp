/*
 * Checks the translation between a stored configuration and the text fields of the form.
 * MCPServerForm::of() fills the fields, a test edits them as a user would, and appliedTo() reads
 * them back on top of the stored configuration. The latter also has to understand what people
 * paste from readmes: shell lines, JSON and bare URLs.
 */
#include "mcp/editor/MCPServerForm.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using Headers = QMap<QString, QString>;

TEST(MCPServerFormTest, PreservesArgumentsUnlessEdited)
{
    // The argument with a space would break in two if the form didn't quote it in its text.
    const MCPServerConfig stored{.command = u"npx"_s, .args = {u"-y"_s, u"/My Files"_s}, .env = {{u"A"_s, u"1"_s}}};
    MCPServerForm form = MCPServerForm::of(stored);
    EXPECT_EQ(form.appliedTo(stored).args, stored.args);
    EXPECT_EQ(form.appliedTo(stored).env, stored.env);
    form.args.clear();
    EXPECT_TRUE(form.appliedTo(stored).args.isEmpty());
    form.transportType = MCPTransportType::http;
    EXPECT_EQ(form.appliedTo(stored).command, QString());

    // Only a positive whole number counts, with or without a plus sign. Even a leading space makes
    // the text invalid, and the result is then 30.
    const std::pair<QString, int> limits[] = {{u"+5"_s, 5}, {u" 5"_s, 30}, {u"0"_s, 30}, {u"-1"_s, 30}, {u"x"_s, 30}};
    for (const auto& [text, seconds] : limits) {
        form.timeout = text;
        EXPECT_EQ(form.appliedTo(stored).timeoutSeconds, seconds) << qPrintable(text);
    }
}

TEST(MCPServerFormTest, AcceptsCommandsFromReadmes)
{
    const MCPServerConfig blank;
    // Each case holds the command field, the arguments field and the arguments expected. Arguments
    // in both fields are joined, command first. Quotes keep an empty argument, a JSON fragment may
    // end in a comma, and "it's" works only if the text is read as JSON before shell quoting
    // applies.
    const std::tuple<QString, QString, QStringList> cases[] = {
        {u"npx -y @x/server-files"_s,
         u"'/My Files' \"\" a\\ b"_s,
         {u"-y"_s, u"@x/server-files"_s, u"/My Files"_s, {}, u"a b"_s}},
        {u"npx"_s, uR"(["-y", "@x/server-files", "/My Files"])"_s, {u"-y"_s, u"@x/server-files"_s, u"/My Files"_s}},
        {u"npx"_s, uR"("args": ["-y", "it's"],)"_s, {u"-y"_s, u"it's"_s}},
        {u"$ KEY=a=b npx  -y"_s, {}, {u"-y"_s}},
        {u"npx \\\n    -y"_s, {}, {u"-y"_s}},
        {uR"({"mcpServers": {"files": {"command": "npx", "args": ["-y"], "env": {"KEY": "a=b"}}}})"_s, {}, {u"-y"_s}},
        {uR"("files": {"command": "npx", "args": ["-y"], "env": {"KEY": "a=b"}},)"_s, {}, {u"-y"_s}},
    };
    for (const auto& [command, args, read] : cases) {
        SCOPED_TRACE(command.toStdString());
        MCPServerForm form = MCPServerForm::of(blank);
        form.command = command;
        form.args = args;
        const MCPServerConfig config = form.appliedTo(blank);
        EXPECT_EQ(config.command, u"npx"_s);
        EXPECT_EQ(config.args, read);
        // Splitting at the first equals sign gives KEY the value "a=b". Commands that don't
        // mention KEY must not set it.
        EXPECT_EQ(config.env.value(u"KEY"_s), command.contains(u"KEY"_s) ? u"a=b"_s : QString());
        MCPServerForm changed = MCPServerForm::of(config);
        // Text added to the field must become one more argument, even after one that needed
        // quotes, such as "a b".
        changed.args += u" more"_s;
        EXPECT_EQ(changed.appliedTo(config).args, read + QStringList{u"more"_s});
    }
}

TEST(MCPServerFormTest, AcceptsRemoteServersFromReadmes)
{
    MCPServerForm form = MCPServerForm::of({});
    form.command = uR"({"mcpServers": {"wiki": {"url": "https://wiki.example/mcp", "headers": {"Key": "a:b"}}}})"_s;
    const MCPServerConfig config = form.appliedTo({});
    EXPECT_EQ(config.transportType, MCPTransportType::http);
    EXPECT_EQ(config.url, u"https://wiki.example/mcp"_s);
    EXPECT_EQ(config.headers, (Headers{{u"Key"_s, u"a:b"_s}}));
    EXPECT_TRUE(config.command.isEmpty() && config.args.isEmpty());

    // Spaces around the URL go, an uppercase scheme counts, and the equals sign in the query must
    // not make this look like a variable assignment.
    form.command = u" HTTPS://wiki.example/mcp?a=b "_s;
    const MCPServerConfig typed = form.appliedTo({});
    EXPECT_EQ(typed.transportType, MCPTransportType::http);
    EXPECT_EQ(typed.url, u"HTTPS://wiki.example/mcp?a=b"_s);
    EXPECT_EQ(typed.command, QString());
}

TEST(MCPServerFormTest, MasksHeaderValuesWithoutLosingThem)
{
    // The value contains a comma, which also separates headers in the field, so reading the field
    // must not cut it in two.
    const MCPServerConfig stored{.transportType = MCPTransportType::http, .headers = {{u"Key"_s, u"se,cret"_s}}};
    MCPServerForm form = MCPServerForm::of(stored);
    EXPECT_FALSE(form.headers.contains(u"cret"));
    // An untouched mask brings back the stored value. In the added text only B counts: it splits
    // at its first colon into "B" and "x:y", while "none" lacks a colon and "C:" a value. An
    // emptied field removes all headers.
    const std::pair<QString, Headers> cases[] = {
        {form.headers, stored.headers},
        {form.headers + u", B : x:y, none, C:"_s, {{u"Key"_s, u"se,cret"_s}, {u"B"_s, u"x:y"_s}}},
        {u"Key: new"_s, {{u"Key"_s, u"new"_s}}},
        {{}, {}},
    };
    for (const auto& [text, headers] : cases) {
        form.headers = text;
        EXPECT_EQ(form.appliedTo(stored).headers, headers) << qPrintable(text);
    }
}
