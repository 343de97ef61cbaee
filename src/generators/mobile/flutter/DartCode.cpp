/*
 * Finds and renames arguments in Dart calls by working on offsets into a scanned source.
 * namedArgument walks a single argument list, and renamePrimary uses it to tell which `primary`
 * labels belong to a button style before it replaces them in one pass. before looks backwards
 * instead, for callers that have to know what precedes an offset.
 */
#include "generators/mobile/flutter/DartCode.h"

using namespace Qt::StringLiterals;

QString DartCode::before(const ScannedCode& source, qsizetype position)
{
    while (position > 0 && source.code().at(position - 1).isSpace())
        --position;
    return QStringView(source.code()).first(position).right(80).toString();
}

qsizetype DartCode::namedArgument(const ScannedCode& source, qsizetype bracket, const QString& name)
{
    const QStringView code = source.code();
    const QString label = name + u':';
    for (qsizetype at = bracket + 1; at < source.matchingBracket(bracket); ++at) {
        if (code.sliced(at).startsWith(label))
            return at;
        // Jumping to the end of the argument skips nested calls: in `f(g(primary: a), b: c)`, a
        // search for `primary` finds nothing. The loop's own step then passes the comma.
        if (!code[at].isSpace())
            at = source.endOfArgument(at);
    }
    return -1;
}

QString DartCode::renamePrimary(const ScannedCode& source)
{
    static const QRegularExpression style(uR"(\b(\w+)\s*\.styleFrom\()"_s);
    static const QRegularExpression word(u"primary"_s);
    const QString primary = u"primary"_s;
    QHash<qsizetype, QString> names;
    for (const QRegularExpressionMatch& call : source.matches(style)) {
        const bool isFilled = call.captured(1) != u"TextButton" && call.captured(1) != u"OutlinedButton";
        if (const qsizetype at = namedArgument(source, call.capturedEnd() - 1, primary); at >= 0)
            names[at] = isFilled ? u"backgroundColor"_s : u"foregroundColor"_s;
    }
    // A `primary` whose offset isn't in the map is replaced by itself, so `primary: x` in a
    // ColorScheme stays.
    return source.replaced(
        word, [&](const QRegularExpressionMatch& match) { return names.value(match.capturedStart(), primary); });
}
