/*
 * Reads a judge's verdict, reasoning and confidence from the JSON objects in its reply. The result
 * starts out as unreadable and is only overwritten by an object with a known verdict.
 */
#include "ai/judgment/JudgmentResponseParser.h"

#include "ai/ReplyJson.h"

#include <QJsonObject>

using namespace Qt::StringLiterals;

namespace {

std::optional<JudgmentVerdict> readVerdict(const QJsonValue& value)
{
    // A missing value or one that isn't a string becomes an empty word and matches no verdict.
    const QString word = value.toString().trimmed().toLower();
    for (const auto verdict : {JudgmentVerdict::approved, JudgmentVerdict::uncertain, JudgmentVerdict::rejected})
        if (word == name(verdict))
            return verdict;
    return std::nullopt;
}

} // namespace

JudgmentResult JudgmentResponseParser::parse(const QString& reply, const QString& originalPrompt,
                                             const QString& primaryOutput, JudgmentPath path)
{
    JudgmentResult result{.reasoning = qtTrId("judgment.unreadable"),
                          .originalPrompt = originalPrompt,
                          .primaryOutput = primaryOutput,
                          .path = path};

    // Some models repeat the schema or correct themselves, so use the last verdict.
    for (const QJsonObject& judgment : flatObjectsIn(reply)) {
        if (const auto verdict = readVerdict(judgment["verdict"_L1])) {
            result.verdict = *verdict;
            result.reasoning = judgment["reasoning"_L1].toString().trimmed();
            // A confidence of 1.7 becomes 1, and a missing one or one written as a string becomes
            // 0.
            result.confidence = std::clamp(judgment["confidence"_L1].toDouble(), 0.0, 1.0);
        }
    }
    return result;
}
