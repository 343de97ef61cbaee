#include "ui/markdown/parsing/Marks.h"

#include <cstring>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

constexpr QByteArrayView inlineMarks = "*_~`[<&\\";

/// Isn't shown, but changes what the parser thinks of the marks beside it.
constexpr char hiddenLetter = '\1';

/// These marks as overlong UTF-8. No other text holds that: the parser reads the same characters, but finds no marks.
QByteArray literal(QStringView text)
{
    QByteArray result;
    for (const char c : text.toUtf8()) {
        if (inlineMarks.contains(c))
            result.append(char(0xC0 | c >> 6)).append(char(0x80 | (c & 0x3F)));
        else
            result.append(c);
    }
    return result;
}

/// What the pattern's first group matches becomes literal. Its other matches are marks even between punctuation and
/// letters.
QByteArray withMarks(QStringView text, const QRegularExpression& pattern)
{
    QByteArray result = text.toUtf8();
    if (std::strcspn(result, inlineMarks.data()) == size_t(result.size()))
        return result;
    result.clear();
    qsizetype done = 0;
    for (auto matches = pattern.globalMatch(text); matches.hasNext();) {
        const QRegularExpressionMatch match = matches.next();
        result += text.sliced(done, match.capturedStart() - done).toUtf8();
        if (match.hasCaptured(1))
            result += literal(match.capturedView());
        else
            result += hiddenLetter + match.capturedView().toUtf8() + hiddenLetter;
        done = match.capturedEnd();
    }
    return result + text.sliced(done).toUtf8();
}

/// Where no space parts words, as in "**注意：**请".
constexpr QStringView boldBesideLetter =
    uR"((?<=[^\s\p{Ps}\p{Pi}*\\])\*\*(?=[\p{L}\p{N}])|(?<=[^\x00-\x7F\s\p{P}])\*\*(?=[\p{Ps}\p{Pi}"'`$]))";

} // namespace

QByteArray Marks::rich(QStringView text)
{
    static const QRegularExpression pattern(
        // products and powers: 5*3, x**2
        uR"(((?<![\w.()+/*-])[\w.()+/-]++(?:(?<=[0-9A-Za-z)])(?:\*|\*\*(?=\d))(?=[0-9A-Za-z(])[\w.()+/-]++)++(?!\*))"
        // names of Python, of which any may stand before "(" and "."
        uR"(|(?<!\w)__(?:all|call|class|dict|file|init|len|main|name|repr|str|\w+(?=__[(.]\w?))__(?!\w))"
        // ranges like 3~5, and the last branch of a folder tree
        uR"(|(?<![~\\])~(?!~)|`(?=-- ))|)"_s +
        boldBesideLetter.toString());
    return withMarks(text, pattern);
}

QByteArray Marks::plain(QStringView text)
{
    static const QRegularExpression pattern(uR"(((?<!\*)\*(?!\*)|\*{3,}|[_\[<&\\])|)"_s + boldBesideLetter.toString());
    return withMarks(text, pattern);
}

QString Marks::textOf(QByteArrayView piece)
{
    QByteArray text;
    for (qsizetype i = 0; i < piece.size(); ++i) {
        if ((uchar(piece[i]) & 0xFE) == 0xC0 && i + 1 < piece.size()) {
            text.append(char((piece[i] & 1) << 6 | (piece[i + 1] & 0x3F)));
            ++i;
        } else if (piece[i] != hiddenLetter && piece[i] != '\f') {
            text.append(piece[i]);
        }
    }
    return QString::fromUtf8(text);
}
