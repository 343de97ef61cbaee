#include "ui/markdown/parsing/SyntaxHighlighter.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

QList<SyntaxHighlighter::Span> SyntaxHighlighter::spans(const QString& code)
{
    // Models also put letters and other prose between fences. Those rarely have any of these.
    static const QRegularExpression codeMark(uR"([{}=]|(?<!\S)# |\w\(|;$)"_s, QRegularExpression::MultilineOption);
    if (!code.contains(codeMark))
        return {};

    // One group for each kind of token, in the same order.
    static const QRegularExpression token(
        uR"(("(?:[^"\\\n]|\\.)*+"|(?<!\w)'(?:[^'\\\n]|\\.)*+'))"
        uR"(|\b(\d+(?:\.\d+)?)\b)"
        uR"(|(?<![\w/])(func|let|var|if|else|return|class|struct|import|for|while|guard|switch|case|def|function|const)"
        uR"(|enum|protocol|extension|self|true|false|nil|try|catch|throw|async|await)\b)"
        uR"(|((?<!:)//.*|(?<!\S)#.*))"_s);
    QList<Span> spans;
    for (auto tokens = token.globalMatch(code); tokens.hasNext();) {
        const QRegularExpressionMatch found = tokens.next();
        spans.append({int(found.capturedStart()), int(found.capturedLength()), Token(found.lastCapturedIndex() - 1)});
    }
    return spans;
}
