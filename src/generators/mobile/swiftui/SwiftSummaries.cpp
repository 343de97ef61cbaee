/*
 * Shortens a Swift file to the name of its first struct or class, followed by properties or
 * methods that are found with patterns. The positions of the enclosing brackets tell which
 * declarations count and which are nested too deeply.
 */
#include "generators/mobile/swiftui/SwiftSummaries.h"

#include "generators/mobile/repair/CodeSearch.h"

using namespace Qt::StringLiterals;
using namespace CodeSearch;

namespace {
QRegularExpressionMatch firstType(const ScannedCode& source)
{
    return pattern(uR"(\b(?:struct|class) (\w+)[^{]*\{)"_s).match(source.code());
}
} // namespace

QString SwiftSummaries::extractModelInterface(const ScannedCode& source)
{
    const QRegularExpressionMatch type = firstType(source);
    QStringList properties;
    for (const QRegularExpressionMatch& match :
         pattern(uR"(\b(?:let|var)\s+(\w+)\s*:\s*([^\n={]+))"_s).globalMatch(source.code())) {
        // The match for the type ends with its opening brace. Comparing positions leaves out local
        // variables in methods and the properties of nested types.
        if (source.enclosing(match.capturedStart()) == type.capturedEnd() - 1)
            properties << u"%1: %2"_s.arg(match.captured(1), match.captured(2).trimmed());
    }
    return properties.isEmpty() ? QString() : u"%1 { %2 }"_s.arg(type.captured(1), properties.join(u", "));
}

QString SwiftSummaries::extractServiceInterface(const ScannedCode& source)
{
    QString methods;
    // Two lookbehinds are needed, because `static` is optional in the pattern: in `private static
    // func`, a match could otherwise start at `func`.
    for (const QRegularExpressionMatch& match :
         source.matches(pattern(uR"((?<!private )(?<!private static )\b(?:static )?func \w+[^(\n]*\()"_s))) {
        const qsizetype close = source.matchingBracket(match.capturedEnd() - 1);
        const qsizetype end = source.code().indexOf(pattern(u"[{\n]"_s), close);
        const bool isMethod = source.enclosing(source.enclosing(match.capturedStart())) < 0;
        if (close >= 0 && isMethod)
            methods += u"\n  "_s + source.text().mid(match.capturedStart(), end - match.capturedStart()).simplified();
    }
    const QString name = firstType(source).captured(1);
    return u"%1 {%2}"_s.arg(name, methods.isEmpty() ? u" "_s : methods.append(u'\n'));
}
