/*
 * Collects a streamed chat answer and has a second model judge it for a limited time before the
 * last frame goes out. The constructor takes the user's question from the request, and addFrame()
 * must have seen every frame before augmentedFinalFrame() is called. The judge runs as a separate
 * task that shares a Judgment with the waiting request, so either can end first.
 */
#include "companion/relay/JudgedChat.h"

#include "ai/AIServiceFactory.h"
#include "base/Json.h"
#include "base/Log.h"

#include <QJsonArray>

using namespace Qt::StringLiterals;

namespace {

// Text that isn't a JSON object gives an empty object, so its fields read as empty or false and
// nothing is thrown.
QJsonObject membersOf(const QByteArray& text)
{
    try {
        return Json::parseObject(text);
    } catch (const JsonError&) {
        return {};
    }
}

// A user message whose content isn't a string keeps the text of the user message before it.
QString lastUserMessage(const QByteArray& body)
{
    QString lastMessage;
    for (const QJsonValue message : membersOf(body).value(u"messages").toArray()) {
        if (message[u"role"].toString() == "user"_L1)
            lastMessage = message[u"content"].toString(lastMessage);
    }
    return lastMessage;
}

/// Shared, because the judge may still be working after the request has stopped waiting for it.
struct Judgment
{
    std::stop_source end; ///< requested when the judge finishes or the wait ends, whichever is first
    std::optional<JudgmentResult> result;
};

// Takes the request by value, because the task can outlive the JudgedChat that started it.
Task<> runChatJudgment(JudgmentRequest request, std::shared_ptr<Judgment> judgment)
{
    try {
        const std::shared_ptr<AIService> judge = co_await AIServiceFactory::createTrackedJudgeService();
        // The wait may have ended while the service was being created, and then judging would be
        // wasted work.
        if (judge && !judgment->end.stop_requested())
            judgment->result = co_await review(request, judge, judgment->end.get_token());
    } catch (const Error& error) {
        logLine(u"[Quorin] companion chat judge failed: %1"_s.arg(kindForLog(error)));
    }
    // Comes after the result is stored and also after an error, so the waiting request wakes up
    // early in both cases.
    judgment->end.request_stop();
}

} // namespace

JudgedChat::JudgedChat(const QByteArray& requestBody)
    : m_request{u"companion-chat-judge"_s, JudgmentPath::chat, lastUserMessage(requestBody), {}}
{
}

// The text is added before "done" is read, so text in the final frame is judged, too.
bool JudgedChat::addFrame(const QByteArray& line)
{
    const QJsonObject frame = membersOf(line);
    m_request.primaryOutput += frame[u"message"][u"content"].toString();
    return frame[u"done"].toBool();
}

Task<QByteArray> JudgedChat::augmentedFinalFrame(QByteArray line, std::chrono::milliseconds patience,
                                                 std::stop_token stop) const
{
    if (m_request.primaryOutput.trimmed().isEmpty())
        co_return line;
    // Not awaited, because a stop can't interrupt a keyring that is asking for its password.
    const auto judgment = std::make_shared<Judgment>();
    // Passes the caller's stop on to the shared source, which ends the sleep below and tells the
    // judge to stop.
    const std::stop_callback gone(stop, [judgment] { judgment->end.request_stop(); });
    start(runChatJudgment(m_request, judgment), "judging a relayed chat");
    // Ends when the judge finishes, the patience runs out or the caller stops, whichever is first.
    co_await sleepFor(patience, judgment->end.get_token());
    judgment->end.request_stop();

    const std::optional<JudgmentResult>& result = judgment->result;
    if (!result || !isProblem(result->verdict))
        co_return line;
    // The frame is parsed and written again just for an objection. Otherwise, the line goes out
    // byte for byte.
    QJsonObject frame = membersOf(line);
    frame.insert(u"judge_verdict", QJsonObject{{u"verdict"_s, name(result->verdict).toString()},
                                               {u"reasoning"_s, result->reasoning},
                                               {u"confidence"_s, result->confidence}});
    co_return Json::compact(frame);
}
