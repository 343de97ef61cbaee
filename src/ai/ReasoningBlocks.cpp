#include "ai/ReasoningBlocks.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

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
    // What is left of the first line may be code, in which its indentation has a meaning.
    static const QRegularExpression blankEnds(uR"(\A(?:[^\S\n]*\n)+|\s+\z)"_s);
    const QString answer = QString(reply).remove(endOfTurn).remove(blocks).remove(begunInTheQuestion).remove(blankEnds);
    // Only at the start is an open tag a thought that never ended; further on, the answer speaks of the tag.
    return answer.trimmed().startsWith(u"<think>", Qt::CaseInsensitive) ? QString() : answer;
}
