/*
 * Copies a source character by character, but leaves out comments and jumps over the braces of
 * function bodies. What it has copied of the current line decides whether a brace opens such a
 * body. Imports and blank lines go last.
 */
#include "generators/mobile/CodeOutline.h"

using namespace Qt::StringLiterals;

namespace {
/// Whether the brace after this line opens the body of a function, and not a type or named parameters.
bool opensFunctionBody(const QString& line)
{
    // "fun total(): Int " opens a body. After "(", ",", ":", "<", or "|", a brace belongs to
    // parameters or a type and stays.
    static const QRegularExpression signature(
        uR"(^(?!.*\b(class|struct|interface|object|enum)\s).*\).*(?<![:<|(,\s])\s*$|\) ?$)"_s);
    return line.contains(signature) && !line.contains(u"class ");
}
} // namespace

QString codeOutline(const ScannedCode& source)
{
    QStringList lines = {QString()};
    for (qsizetype at = 0; at < source.text().size(); ++at) {
        const QChar character = source.text().at(at);
        // The jump lands on the closing brace and the loop steps past it, so both braces
        // disappear.
        if (character == u'\n')
            lines << QString();
        else if (character == u'{' && source.matchingBracket(at) > at && opensFunctionBody(lines.last()))
            at = source.matchingBracket(at);
        else if (source.kindAt(at) != CharacterKind::comment)
            lines.last() += character;
    }
    static const QRegularExpression unnecessary(uR"(^(import |package |\s*$))"_s);
    static const QRegularExpression trailingSpaces(u" +$"_s, QRegularExpression::MultilineOption);
    lines.removeIf([](const QString& line) { return line.contains(unnecessary); });
    return lines.join(u'\n').remove(trailingSpaces);
}
