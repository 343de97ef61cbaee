#include "ui/markdown/CleanAIResponse.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

QString cleanAIResponse(const QString& response)
{
    // These are applied in this order. An announcement has to end with a colon on the same line. Matching more could
    // remove a part of the answer.
    static const QString beginnings[] = {
        uR"(^A:\s*+(?!(?s:.*)\bB:))"_s, // but not if it's a list that continues with B
        uR"(^Assistant:\s*)"_s,
        uR"(^AI:\s*)"_s,
        uR"(^Response:\s*)"_s,
        uR"(^(?:Okay|Ok|Sure|Alright|Here)[,.]?\s*(?:here's|here is)\s+(?:a\s+)?(?:helpful|concise|brief|short)?\s*)"
        uR"((?:and\s+(?:helpful|concise|brief|short)\s+)?(?:response|answer)\s+(?:to|for|about)\s+[^:\n]+:\s*)"_s,
        uR"(^(?:Here's|Here is)\s+(?:a\s+)?(?:helpful|concise|brief)?\s*(?:response|answer)\s*)"
        uR"((?:to|for)?\s*(?:your\s+)?(?:question)?[:.]+\s*)"_s,
    };
    QString cleaned = response.trimmed();
    for (const QString& beginning : beginnings)
        cleaned.remove(QRegularExpression(beginning, QRegularExpression::CaseInsensitiveOption |
                                                         QRegularExpression::UseUnicodePropertiesOption));
    return cleaned.trimmed();
}
