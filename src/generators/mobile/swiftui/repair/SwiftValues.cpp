/*
 * Makes uses of a model's optional fields compile where Swift expects a plain value, by adding a
 * fallback or by mapping over the field. The passes build their patterns from the design's fields
 * of one kind, then add the surroundings in which the field needs a change. Code that already has
 * a fallback doesn't match these surroundings, so it isn't wrapped twice.
 */
#include "generators/mobile/swiftui/repair/SwiftValues.h"

#include "generators/mobile/repair/CodeSearch.h"
#include "generators/mobile/swiftui/SwiftNames.h"

using namespace Qt::StringLiterals;
using namespace CodeSearch;
using Kind = FieldType::Kind;

namespace {
/// A pattern for a model's fields of this kind, including the expression before the dot. Leaves out views and their
/// view models, which may have state with the same names.
QString fieldPattern(const ScannedCode& source, const RepairContext& context, Kind kind, bool isRequired)
{
    // The lookbehind checks the end of the expression before the dot, so `note.title` matches, but
    // `self.title` doesn't.
    return uR"(%1(?<!\bself|[vV]iewModel|\bvm|\bshared)\.%2)"_s.arg(
        receiver, fieldsOf(source, SwiftNames::structsOf(context.design), kind, isRequired));
}
} // namespace

QString SwiftValues::fixOptionalStringIsEmpty(const ScannedCode& source, const RepairContext& context)
{
    const QRegularExpression use =
        pattern(uR"((%1)(?=\.(?:isEmpty\b|(?:lowercased|uppercased|contains|hasPrefix|hasSuffix)\()))"_s.arg(
            fieldPattern(source, context, Kind::string, false)));
    return source.replaced(
        use, [](const QRegularExpressionMatch& match) { return uR"((%1 ?? ""))"_s.arg(match.captured(1)); });
}

QString SwiftValues::fixShownText(const ScannedCode& source, const RepairContext& context)
{
    // The field must be the whole argument, so the fallback needs no parentheses.
    return source.replaced(pattern(uR"((?<![\w.])Text\((?:verbatim: )?\K%1(?=\)))"_s.arg(
                               fieldPattern(source, context, Kind::string, false))),
                           [](const QRegularExpressionMatch& match) { return uR"(%1 ?? "")"_s.arg(match.captured()); });
}

QString SwiftValues::fixOptionalBoolInContext(const ScannedCode& source, const RepairContext& context)
{
    // The first half finds a field after `&&`, `||`, `if`, `!`, or a ternary's `?`, and the second
    // finds one before such an operator. `task.isDone == true` matches neither, because it's valid
    // for an optional.
    const QRegularExpression condition = pattern(
        uR"((?<=&& |\|\| |\bif |!|[^?]\? )%1(?= *([{}):,]|&&|\|\||$))|(?<![=?]{2} |!= )%1(?= (\? |&&|\|\|)))"_s.arg(
            fieldPattern(source, context, Kind::boolean, false)));
    return source.replaced(
        condition, [](const QRegularExpressionMatch& match) { return u"(%1 ?? false)"_s.arg(match.captured()); });
}

QString SwiftValues::fixDateAccess(const ScannedCode& source, const RepairContext& context)
{
    const QString comparison = uR"((?<![\w.])(isSameDay|isToday|Calendar\.current\.isDate(?:InToday)?))"_s;
    const QString rest = uR"(((?:,(?: inSameDayAs:)? *[\w.]+(?:\(\))?)?))"_s;
    const ScannedCode direct(source.replaced(pattern(uR"((%1)\.map\s*\{\s*%2\(\$0%3\)\s*\}\s*\?\?\s*false\b)"_s.arg(
                                                 fieldPattern(source, context, Kind::date, true), comparison, rest)),
                                             [](const QRegularExpressionMatch& match) {
                                                 return u"%2(%1%3)"_s.arg(match.captured(1), match.captured(2),
                                                                          match.captured(3));
                                             }),
                             Syntax::swift);
    // Functions of the file whose first parameter is a `Date?` accept the field as it is.
    const QStringList tolerant = captures(direct, uR"(\bfunc (\w+)\([^,)]*Date\?)"_s);
    return direct.replaced(
        pattern(uR"(%2\((%1)%3\))"_s.arg(fieldPattern(source, context, Kind::date, false), comparison, rest)),
        [&](const QRegularExpressionMatch& match) {
            if (tolerant.contains(match.captured(1)))
                return match.captured();
            const QString test =
                u"%2.map { %1($0%3) } ?? false"_s.arg(match.captured(1), match.captured(2), match.captured(3));
            // Parentheses separate the test from a "!", and its closure from the block of an `if`.
            return headOf(direct, match.capturedStart()).isEmpty() ? test : u"(%1)"_s.arg(test);
        });
}
