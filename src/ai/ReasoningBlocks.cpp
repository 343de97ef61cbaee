#include "ai/ReasoningBlocks.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

QString withoutOuterBlankLines(QStringView text)
{
    const QStringView trimmed = text.trimmed();
    if (trimmed.isEmpty())
        return {};
    const qsizetype start = trimmed.data() - text.data();
    return text.first(start + trimmed.size()).sliced(text.lastIndexOf(u'\n', start) + 1).toString();
}

QString withoutReasoning(const QString& reply, const QString& userText)
{
    static const QRegularExpression thought(uR"(\A\s*<think>.*?</think>[ \t]*)"_s,
                                            QRegularExpression::CaseInsensitiveOption |
                                                QRegularExpression::DotMatchesEverythingOption);
    // Many models get the opening tag at the end of the prompt, so their reply only has the closing one.
    static const QRegularExpression startedInPrompt(uR"(\A.*^[ \t]*</think>[ \t]*$)"_s,
                                                    thought.patternOptions() | QRegularExpression::MultilineOption);
    // If a backend doesn't recognize the token that ends the model's turn, such as <|im_end|>, it ends up in the text.
    static const QRegularExpression endOfTurn(uR"(<\|\w+\|>\s*\z)"_s);
    const auto countTags = [](const QString& text) { return text.count(u"<think>"_s, Qt::CaseInsensitive); };
    QString answer = QString(reply).remove(endOfTurn);
    while (countTags(answer) > countTags(userText) && answer.contains(thought))
        answer.remove(thought);
    if (countTags(answer) == 0 && !userText.contains(u"</think>"_s, Qt::CaseInsensitive))
        answer.remove(startedInPrompt);
    // If the answer still starts with the tag, it was cut off during the reasoning. A later tag is part of the answer.
    const bool isCutOff = answer.trimmed().startsWith(u"<think>"_s, Qt::CaseInsensitive) && countTags(userText) == 0;
    return isCutOff ? QString() : withoutOuterBlankLines(answer);
}
