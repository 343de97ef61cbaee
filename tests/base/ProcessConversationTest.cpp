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

Task<bool> ended(QFuture<bool> end)
{
    co_return co_await end;
}
} // namespace

TEST(ProcessConversationTest, ExchangesLinesOfAnyLength)
{
    const auto echo = talkTo(u"cat"_s);
    const QByteArray large(3 << 20, 'x');
    for (const QByteArray& line : {QByteArray("one"), QByteArray(), large})
        EXPECT_TRUE(echo->writeLine(line));
    EXPECT_EQ(await(echo->readLine()), "one");
    EXPECT_EQ(await(echo->readLine()), "");
    EXPECT_EQ(await(echo->readLine()), large);

    std::stop_source stop;
    QTimer::singleShot(0, [&] { stop.request_stop(); });
    EXPECT_EQ(await(echo->readLine(stop.get_token())), std::nullopt);
    EXPECT_TRUE(echo->writeLine("still there"));
    EXPECT_EQ(await(echo->readLine()), "still there");
}

TEST(ProcessConversationTest, ReportsTheExitAfterAllOutput)
{
    QByteArray errors;
    const auto program = talkTo(u"echo one; printf two; echo sorry >&2; read line; exit 3"_s,
                                [&](const QByteArray& text) { errors += text; });
    EXPECT_EQ(await(program->readLine()), "one");
    EXPECT_EQ(program->status(), std::nullopt);
    EXPECT_TRUE(program->writeLine("go"));
    EXPECT_EQ(await(program->readLine()), "two");
    EXPECT_EQ(await(program->readLine()), std::nullopt);
    EXPECT_EQ(program->status(), 3);
    EXPECT_EQ(errors, "sorry\n");
    EXPECT_FALSE(program->writeLine("too late"));

    const auto deaf = talkTo(u"exec <&-; echo ready; exec sleep 1000"_s);
    EXPECT_EQ(await(deaf->readLine()), "ready");
    ASSERT_TRUE(waitUntil([&] { return !deaf->writeLine("anyone?"); }));
    EXPECT_THROW(await(ProcessConversation::start({u"/no/such/server"_s})), ProcessError);
}

TEST(ProcessConversationTest, TerminatesAllChildProcesses)
{
    const QString leavesChild = u"sleep 1000 & echo $!; "_s;
    const std::pair<QString, std::function<void(std::unique_ptr<ProcessConversation>&)>> cases[] = {
        {leavesChild + u"wait"_s, [](auto& program) { program.reset(); }},
        {u"echo $$; exec sleep 1000"_s, [](auto& program) { EXPECT_TRUE(await(ended(program->end(10s)))); }},
        {u"trap '' TERM; echo $$; while :; do sleep 1; done"_s,
         [](auto& program) { EXPECT_FALSE(await(ended(program->end(100ms)))); }},
        {leavesChild + u"read line; kill -9 $$"_s, [](auto& program) { program->writeLine({}); }},
    };
    for (const auto& [text, end] : cases) {
        auto program = talkTo(text);
        const QByteArray started = await(program->readLine()).value_or("");
        EXPECT_TRUE(isAlive(started)) << text.toStdString();
        end(program);
        ASSERT_TRUE(waitUntil([&] { return !isAlive(started); }));
    }
}

TEST(ProcessConversationTest, EndsPendingReadsWhenDestroyed)
{
    auto program = talkTo(u"cat"_s);
    QTimer::singleShot(0, [&] { program.reset(); });
    EXPECT_EQ(await(program->readLine()), std::nullopt);
}
