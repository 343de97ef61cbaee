/*
 * Condenses Dart source to the signatures that other code needs in order to use it. Regular
 * expressions pick out declarations, and fieldsOf supplies the field types for both models and
 * screens. Bodies and initial values are left out, which keeps the summaries short.
 */
#include "generators/mobile/flutter/DartSummaries.h"

using namespace Qt::StringLiterals;

namespace {
/// The names and types of the final fields that a constructor sets.
QList<std::pair<QString, QString>> fieldsOf(const ScannedCode& source)
{
    // The semicolon has to follow the name, so `final int count = 0;` is skipped: a constructor
    // can't set it. A field without a written type is skipped too.
    static const QRegularExpression declaration(uR"(\bfinal\s+(\w[\w<>,?\s]*?)\s+(\w+)\s*;)"_s);
    QList<std::pair<QString, QString>> fields;
    for (const QRegularExpressionMatch& match : source.matches(declaration))
        fields.emplaceBack(match.captured(2), match.captured(1).simplified());
    return fields;
}

/// Removes the names of parameters, but not from a list with named parameters, because callers need these names.
QString extractParamTypes(const QString& parameters)
{
    // The name has to end at a comma or at the end of the list, which keeps type arguments:
    // `Map<String, int> counts, Note note` becomes `Map<String, int>, Note`. Simplifying first
    // guarantees the single space that the expression expects.
    static const QRegularExpression name(uR"((?<=[\w>?]) \w+(?=,|$))"_s);
    QString list = parameters.simplified();
    return list.contains(u'{') ? list : list.remove(name);
}
} // namespace

QString DartSummaries::extractModelInterface(const ScannedCode& source, const QString& className)
{
    QStringList entries;
    for (const auto& [name, type] : fieldsOf(source))
        entries << u"%1: %2"_s.arg(name, type);
    return entries.isEmpty() ? QString() : u"%1 { %2 }"_s.arg(className, entries.join(u", "));
}

QString DartSummaries::extractServiceInterface(const ScannedCode& source, const QString& className)
{
    // Names have to start with a letter, which leaves out private methods. Parameters may contain
    // one level of nested brackets, as in `void Function(int) done`.
    static const QRegularExpression method(
        uR"(\bstatic\s+(\w[\w<>,?\s]*?)\s+([A-Za-z]\w*)\s*\(((?:[^()]|\([^()]*\))*)\)\s*(?:async\*?\s*)?(?:\{|=>))"_s);
    QString lines;
    for (const QRegularExpressionMatch& match : source.matches(method)) {
        lines += u"  static %1 %2(%3)\n"_s.arg(match.captured(1).simplified(), match.captured(2),
                                               extractParamTypes(match.captured(3)));
    }
    return lines.isEmpty() ? QString() : u"%1 {\n%2}"_s.arg(className, lines);
}

QString DartSummaries::extractScreenInterface(const ScannedCode& source, const QString& className)
{
    static const QRegularExpression requiredField(uR"(\brequired\s+this\.(\w+))"_s);
    const QRegularExpression constructor(uR"(\b%1\s*\(\s*\{([^}]*)\})"_s.arg(QRegularExpression::escape(className)));
    const QList<std::pair<QString, QString>> declared = fieldsOf(source);
    // A later insertion replaces an earlier one, so filling the hash backwards lets the first
    // declaration win. If a screen and a class below it both declare `note`, the type comes from
    // the screen.
    const QHash<QString, QString> types(declared.rbegin(), declared.rend());
    QStringList parameters;
    // Without a matching constructor, the captured text is empty and no parameters are found. A
    // parameter without a declared field has an empty type, and simplified() removes the extra
    // space that this leaves.
    for (const QRegularExpressionMatch& match : requiredField.globalMatch(constructor.match(source.code()).captured(1)))
        parameters << u"required %1 %2"_s.arg(types.value(match.captured(1)), match.captured(1)).simplified();
    return parameters.isEmpty() ? QString(className + u"()"_s) : u"%1({%2})"_s.arg(className, parameters.join(u", "));
}
