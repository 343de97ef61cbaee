/*
 * Tests conversations with running programs, played by small shell scripts. talkTo() starts a
 * script, writeLine() feeds its input, and nextLine() waits for a line or the end of the output.
 * The last test has the scripts print a process ID and checks with isAlive() that this process is
 * gone in the end.
 */
#include "base/process/ProcessConversation.h"
#include "ProcessAlive.h"
#include "support/Await.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {
std::unique_ptr<ProcessConversation> talkTo(const QString& text, std::function<void(const QByteArray&)> onError = {})
{
    return await(ProcessConversation::start(ProcessCommand::shell(text), std::move(onError)));
}

/// Nothing if the output has ended.
std::optional<QByteArray> nextLine(ProcessConversation& program)
{
    std::optional<QByteArray> line;
    // Tries to take a line before it asks for the end, so remaining lines aren't lost when the
    // output has ended.
    EXPECT_TRUE(waitUntil([&] { return (line = program.takeLine()) || program.hasOutputEnded(); }));
    return line;
}

Task<bool> ended(QFuture<bool> end)
{
    co_return co_await end;
}
} // namespace

TEST(ProcessConversationTest, ExchangesLinesOfAnyLength)
{
    const auto echo = talkTo(u"cat"_s);
    // Three MiB are more than a pipe holds by default, so the line has to pass through in parts.
    const QByteArray large(3 << 20, 'x');
    for (const QByteArray& line : {QByteArray("one"), QByteArray(), large})
        EXPECT_TRUE(echo->writeLine(line));
    EXPECT_EQ(nextLine(*echo), "one");
    EXPECT_EQ(nextLine(*echo), "");
    EXPECT_EQ(nextLine(*echo), large);
}

TEST(ProcessConversationTest, ReportsTheExitAfterAllOutput)
{
    QByteArray errors;
    const auto program = talkTo(u"echo one; printf two; echo sorry >&2; read line; exit 3"_s,
                                [&](const QByteArray& text) { errors += text; });
    EXPECT_EQ(nextLine(*program), "one");
    // The script is still waiting in read. It has printed "two" without a line ending, so this
    // becomes a line only when the output ends.
    EXPECT_EQ(program->status(), std::nullopt);
    EXPECT_TRUE(program->writeLine("go"));
    EXPECT_EQ(nextLine(*program), "two");
    EXPECT_EQ(nextLine(*program), std::nullopt);
    EXPECT_EQ(program->status(), 3);
    EXPECT_EQ(errors, "sorry\n");
    EXPECT_FALSE(program->writeLine("too late"));

    // Closes its input but keeps running. A write may still succeed before that is noticed, so the
    // test repeats it.
    const auto deaf = talkTo(u"exec <&-; echo ready; exec sleep 1000"_s);
    EXPECT_EQ(nextLine(*deaf), "ready");
    ASSERT_TRUE(waitUntil([&] { return !deaf->writeLine("anyone?"); }));
    EXPECT_THROW(await(ProcessConversation::start({u"/no/such/server"_s})), ProcessError);
}

TEST(ProcessConversationTest, TerminatesAllChildProcesses)
{
    const QString leavesChild = u"sleep 1000 & echo $!; "_s;
    // $! is the ID of the background child and $$ that of the shell itself. The cases drop the
    // object, end a program that obeys, end one that ignores TERM and so outlasts the 100 ms, and
    // let the shell kill itself while its child is still running.
    const std::pair<QString, std::function<void(std::unique_ptr<ProcessConversation>&)>> cases[] = {
        {leavesChild + u"wait"_s, [](auto& program) { program.reset(); }},
        {u"echo $$; exec sleep 1000"_s, [](auto& program) { EXPECT_TRUE(await(ended(program->end(10s)))); }},
        {u"trap '' TERM; echo $$; while :; do sleep 1; done"_s,
         [](auto& program) { EXPECT_FALSE(await(ended(program->end(100ms)))); }},
        {leavesChild + u"read line; kill -9 $$"_s, [](auto& program) { program->writeLine({}); }},
    };
    for (const auto& [text, end] : cases) {
        auto program = talkTo(text);
        const QByteArray started = nextLine(*program).value_or("");
        EXPECT_TRUE(isAlive(started)) << text.toStdString();
        end(program);
        ASSERT_TRUE(waitUntil([&] { return !isAlive(started); }));
    }
}
