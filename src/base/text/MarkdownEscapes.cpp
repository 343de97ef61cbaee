#include "base/text/MarkdownEscapes.h"

#include "base/text/Text.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

QString MarkdownEscapes::text(const QString& text)
{
    // An underscore inside a word has no special meaning. Don't escape it, or the backslash would be copied along with
    // an address.
    static const QRegularExpression mark(
        uR"([*`\[<~|]|(?<![\p{L}\p{N}])_|_(?![\p{L}\p{N}])|\\(?=[!-/:-@\[-`{-~])|&(?=#?\w+;)|^\h*(?:[#>+=-]|\d{1,9}(?=[.)])))"_s,
        QRegularExpression::MultilineOption | QRegularExpression::UseUnicodePropertiesOption);
    QString escaped;
    qsizetype copiedUntil = 0;
    for (const QRegularExpressionMatch& match : mark.globalMatch(text)) {
        // For "1.", the backslash comes after the number. For everything else, it comes first.
        const bool isNumber = match.capturedView().back().isDigit();
        const qsizetype place = isNumber ? match.capturedEnd() : match.capturedEnd() - 1;
        escaped.append(QStringView(text).sliced(copiedUntil, place - copiedUntil)).append(u'\\');
        copiedUntil = place;
    }
    return escaped.append(QStringView(text).sliced(copiedUntil));
}

QString MarkdownEscapes::codeBlock(const QString& text)
{
    const QString fence(std::max<qsizetype>(3, longestRepetition(text, u'`') + 1), u'`');
    return fence + u'\n' + text + u'\n' + fence;
}
