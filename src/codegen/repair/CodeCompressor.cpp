#include "codegen/repair/CodeCompressor.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// The code in a line, without comments. `isInComment` says whether a block comment continues on the next line.
QString codeOf(QString line, bool& isInComment)
{
    // A pattern in a string, such as 'routes/*.js', doesn't begin a comment.
    static const QRegularExpression comment(
        uR"(("(\\.|[^"\\])*+"|'(\\.|[^'\\])*+')(*SKIP)(*FAIL)|//.*|/\*.*?(\*/|(?<open>$)))"_s);
    if (isInComment)
        line.prepend(u"/*"_s);
    isInComment = false;
    for (const QRegularExpressionMatch& match : comment.globalMatch(line))
        isInComment = match.hasCaptured(u"open");
    return line.remove(comment).trimmed();
}
} // namespace

QString CodeCompressor::compressForContext(const QString& code)
{
    QStringList kept;
    bool isInComment = false;
    for (const QString& line : code.split(u'\n')) {
        if (!isInComment && line.trimmed().isEmpty()) {
            if (!kept.isEmpty() && !kept.last().isEmpty())
                kept << QString();
        } else if (!codeOf(line, isInComment).isEmpty()) {
            kept << line;
        }
    }
    return kept.join(u'\n');
}
