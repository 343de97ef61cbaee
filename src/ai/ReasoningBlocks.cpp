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

QString withoutReasoning(const QString& reply, const QString& own)
{
    static const QRegularExpression thought(uR"(\A\s*<think>.*?</think>[ \t]*)"_s,
                                            QRegularExpression::CaseInsensitiveOption |
                                                QRegularExpression::DotMatchesEverythingOption);
    // Many models get the first opening tag with the question, and give only the closing one.
    static const QRegularExpression begunInTheQuestion(uR"(\A.*^[ \t]*</think>[ \t]*$)"_s,
                                                       thought.patternOptions() | QRegularExpression::MultilineOption);
    // A back-end that doesn't know the model's sign for the end of its turn takes it for text: <|im_end|>.
    static const QRegularExpression endOfTurn(uR"(<\|\w+\|>\s*\z)"_s);
    const auto countTags = [](const QString& text) { return text.count(u"<think>"_s, Qt::CaseInsensitive); };
    QString answer = QString(reply).remove(endOfTurn);
    while (countTags(answer) > countTags(own) && answer.contains(thought))
        answer.remove(thought);
    if (countTags(answer) == 0 && !own.contains(u"</think>"_s, Qt::CaseInsensitive))
        answer.remove(begunInTheQuestion);
    // Further on, the answer speaks of the tag.
    const bool isCutOff = answer.trimmed().startsWith(u"<think>"_s, Qt::CaseInsensitive) && countTags(own) == 0;
    return isCutOff ? QString() : withoutBlankEnds(answer);
}
