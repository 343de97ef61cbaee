#include "ai/ReasoningBlocks.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

QString withoutReasoning(const QString& reply)
{
    static const QRegularExpression blocks(u"<think>.*?</think>"_s, QRegularExpression::CaseInsensitiveOption |
                                                                        QRegularExpression::DotMatchesEverythingOption);
    const QString answer = QString(reply).remove(blocks).trimmed();
    // Only at the start is an open tag a thought that never ended; further on, the answer speaks of the tag.
    return answer.startsWith(u"<think>", Qt::CaseInsensitive) ? QString() : answer;
}
