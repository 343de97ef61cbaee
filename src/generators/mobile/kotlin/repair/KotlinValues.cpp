/*
 * Rewrites Kotlin source that treats a model's optional text as always present, or its text dates
 * as `LocalDate` values. The passes search with patterns built from the fields of the design's
 * models, so the same code can be changed for one app and left alone for another. Each pass
 * collects its changes in an `Edits` object and applies them together at the end, so a match's
 * position stays valid while others are being handled. Positions are found in `source.code()` but
 * applied to `source.text()`, so the two must line up character by character.
 */
#include "generators/mobile/kotlin/repair/KotlinValues.h"

#include "generators/mobile/kotlin/KotlinNames.h"
#include "generators/mobile/repair/Call.h"
#include "generators/mobile/repair/CodeSearch.h"

using namespace Qt::StringLiterals;
using namespace CodeSearch;
using Kind = FieldType::Kind;

namespace {
QList<EntityDefinition> modelsOf(const RepairContext& context)
{
    return MobileApp::modelsOf(context.design, KotlinNames::naming);
}

/// A pattern for a model's optional text fields, including the expression before the dot.
QString optionalText(const ScannedCode& source, const RepairContext& context)
{
    // Neither part may add a capturing group, because `fixNullableReceivers` embeds this pattern
    // in its own and reads the groups by number.
    return uR"(%1\.%2)"_s.arg(receiver, fieldsOf(source, modelsOf(context), Kind::string, false));
}
} // namespace

QString KotlinValues::fixNullableReceivers(const ScannedCode& source, const RepairContext& context)
{
    const QString text = optionalText(source, context);
    // After a test for null, the compiler knows that the text is there.
    const auto isTested = [&](const QString& value, qsizetype at) {
        // The value contains dots, as in `note.title`, which would match any character if they
        // weren't escaped.
        const QString name = QRegularExpression::escape(value);
        return source.code().first(at).contains(pattern(uR"(\b%1 != null|!%1\.isNullOr)"_s.arg(name)));
    };
    Edits edits;
    for (const QRegularExpressionMatch& match : source.matches(pattern(uR"((!?)(%1)\.(\w+)\()"_s.arg(text)))) {
        if (isTested(match.captured(2), match.capturedStart()))
            continue;
        const QString method = match.captured(3);
        const bool isNegated = match.capturedLength(1) > 0;
        // An unclosed parenthesis gives 0 here, and the call is then left as it is.
        const qsizetype end = source.matchingBracket(match.capturedEnd() - 1) + 1;
        if (end == 0)
            continue;
        if (const auto test = pattern(uR"(\Ais(Not)?(Empty|Blank)\z)"_s).match(method); test.hasMatch()) {
            // A `!` is written if exactly one of the two negations is present: `!x.isEmpty()` and
            // `x.isNotEmpty()` both become `!x.isNullOrEmpty()`, while `!x.isNotEmpty()` becomes
            // `x.isNullOrEmpty()`.
            edits.replace(match.capturedStart(), end,
                          u"%1%2.isNullOr%3()"_s.arg(isNegated == test.hasCaptured(1) ? u""_s : u"!"_s,
                                                     match.captured(2), test.captured(2)));
        } else if (method.contains(pattern(uR"(\A(contains|startsWith|endsWith|matches)\z)"_s))) {
            // The replaced range starts at the `!`, which moves into the comparison:
            // `!note.title.contains(q)` becomes `note.title?.contains(q) != true`. Text that is
            // null therefore counts as not containing the query.
            edits.replace(match.capturedStart(), match.capturedEnd(2), match.captured(2) + u'?');
            edits.insert(end, isNegated ? u" != true"_s : u" == true"_s);
        } else if (method == u"lowercase" || method == u"uppercase") {
            // Null becomes empty text before the call, so the result is still a plain String and
            // calls chained after it compile.
            edits.insert(match.capturedEnd(2), u".orEmpty()"_s);
        }
    }
    for (const Call& call : Call::find(source, u"Text"_s)) {
        const Call::Argument* textArgument = call.argument(u"text") ? call.argument(u"text") : call.argument({});
        // The pattern has to cover the whole argument. A field inside a longer expression, such as
        // `note.title.take(5)`, gets no default here.
        if (textArgument && textArgument->value.contains(pattern(uR"(\A%1\z)"_s.arg(text))) &&
            !isTested(textArgument->value, textArgument->start))
            edits.insert(textArgument->end, uR"( ?: "")"_s);
    }
    return edits.appliedTo(source.text());
}

QString KotlinValues::fixNullableBooleans(const ScannedCode& source, const RepairContext& context)
{
    Edits edits;
    for (const QRegularExpressionMatch& match :
         source.matches(pattern(uR"(%1\?\.(contains|startsWith|endsWith|matches|isNotEmpty|isEmpty)\()"_s.arg(
             optionalText(source, context))))) {
        const qsizetype end = source.matchingBracket(match.capturedEnd() - 1) + 1;
        const qsizetype enclosingBracket = source.enclosing(match.capturedStart());
        // Kotlin accepts no `Boolean?` as a condition. The call must be the last thing in its
        // bracket, so one that is already followed by `== true` is left alone. If the code before
        // it ends in `=`, its value goes into a comparison or an assignment instead.
        if (end > 0 && enclosingBracket >= 0 &&
            skipWhitespace(source, end) == source.matchingBracket(enclosingBracket) &&
            headOf(source, enclosingBracket)
                .contains(pattern(uR"(\b(if|filter\w*|any|all|none|count|find|first\w*)\z)"_s)) &&
            !headOf(source, match.capturedStart()).endsWith(u'='))
            edits.insert(end, u" == true"_s);
    }
    return edits.appliedTo(source.text());
}

// Wraps only the date at the start of a chain and leaves the calls on it unchanged.
// `note.dueDate.plusDays(1)` becomes
// `AppService.toDateTime(note.dueDate).toLocalDate().plusDays(1).toString() +
// note.dueDate.drop(10)`. A `LocalDate` prints as ten characters, so `drop(10)` keeps just what
// follows the date: for "2030-05-31T09:00" that is "T09:00".
QString KotlinValues::fixDateArithmetic(const ScannedCode& source, const RepairContext& context)
{
    const QString today = uR"((?:AppService\.getCurrentDate\(\)|LocalDate\.now\(\)\.toString\(\)))"_s;
    const QString variables =
        anyOf(captures(source, uR"(\bva[lr] (\w+) (?:= |by remember \{ mutableStateOf\()%1(?!\.))"_s.arg(today)));
    // Another function or one of the screen's own classes may have a real date with the same name.
    const QString dates = anyOf(captures(source, uR"(\b(\w+)(?:: LocalDate\b| = LocalDate\.now\(\)(?!\.toString)))"_s));
    const QString texts = uR"(%1|(?!%2)%3|%4\.(?!%2)%5)"_s.arg(today, dates, variables, receiver,
                                                               fieldsOf(source, modelsOf(context), Kind::date));
    const QString step = uR"(\.(?:minus|plus)(?:Days|Weeks|Months|Years)\()"_s;
    Edits edits;
    for (const QRegularExpressionMatch& match :
         source.matches(pattern(uR"((?<![\w.])(?:%1)(?=%2))"_s.arg(texts, step)))) {
        qsizetype end = match.capturedEnd();
        // Moves `end` past each further step, so that `.plusDays(1).minusWeeks(2)` is converted
        // back to text once, after the last call. The 20 characters are enough for the longest
        // step, `.minusMonths(`. An unclosed parenthesis sets `end` to 0, which stops the loop.
        while (end > 0 && source.code().mid(end, 20).contains(pattern(u"\\A"_s + step)))
            end = source.matchingBracket(source.code().indexOf(u'(', end)) + 1;
        if (end == 0)
            continue;
        const QString date = match.captured();
        const bool isToday = date.contains(pattern(u"\\A%1\\z"_s.arg(today)));
        // Any date except today's may be incomplete, so `toDateTime` parses it, or have a time, which is appended
        // again.
        edits.replace(match.capturedStart(), match.capturedEnd(),
                      (isToday ? u"LocalDate.parse(%1)"_s : u"AppService.toDateTime(%1).toLocalDate()"_s).arg(date));
        const QStringView toText = u".toString()";
        // An existing `.toString()` is skipped rather than written twice, and the time is then
        // appended after it.
        const bool isText = source.code().sliced(end).startsWith(toText);
        if (isText)
            end += toText.size();
        // If a dot follows, the code needs the date itself.
        if (source.code().mid(end, 1) != u".")
            edits.insert(end,
                         (isText ? QString() : toText.toString()) + (isToday ? u""_s : u" + %1.drop(10)"_s.arg(date)));
    }
    return edits.appliedTo(source.text());
}
