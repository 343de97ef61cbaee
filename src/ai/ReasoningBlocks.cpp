#include "ai/ReasoningBlocks.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

QString withoutBlankEnds(QStringView text)
{
    const QStringView trimmed = text.trimmed();
    if (trimmed.isEmpty())
        return {};
    const qsizetype start = trimmed.data() - text.data();
    return text.first(start + trimmed.size()).sliced(text.lastIndexOf(u'\n', start) + 1).toString();
}

QString withoutReasoning(const QString& reply)
{
    static const QRegularExpression blocks(u"<think>.*?</think>[ \\t]*"_s,
                                           QRegularExpression::CaseInsensitiveOption |
                                               QRegularExpression::DotMatchesEverythingOption);
    // Many models get the first opening tag with the question, and give only the closing one.
    static const QRegularExpression begunInTheQuestion(uR"(\A.*^[ \t]*</think>[ \t]*$)"_s,
                                                       blocks.patternOptions() | QRegularExpression::MultilineOption);
    // A back-end that doesn't know the model's sign for the end of its turn takes it for text: <|im_end|>.
    static const QRegularExpression endOfTurn(uR"(<\|\w+\|>\s*\z)"_s);
    const QString answer = withoutBlankEnds(QString(reply).remove(endOfTurn).remove(blocks).remove(begunInTheQuestion));
    // Only at the start is an open tag a thought that never ended; further on, the answer speaks of the tag.
    return answer.trimmed().startsWith(u"<think>", Qt::CaseInsensitive) ? QString() : answer;
}
