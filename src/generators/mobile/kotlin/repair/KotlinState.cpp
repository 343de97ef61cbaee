/*
 * Corrects Kotlin declarations that don't fit the way the code uses them: decimal state for number
 * fields, a `val` that is assigned to, and arrays in place of lists. Each method returns a
 * complete new text and keeps nothing between calls. The methods for numbers and arrays get their
 * names from the design's models in Kotlin naming, while the one for assignments needs only the
 * source.
 */
#include "generators/mobile/kotlin/repair/KotlinState.h"

#include "codegen/names/NamesOf.h"
#include "generators/mobile/kotlin/KotlinNames.h"
#include "generators/mobile/repair/CodeSearch.h"
#include "generators/mobile/repair/Edits.h"

using namespace Qt::StringLiterals;
using namespace CodeSearch;

// Turns decimal state into an Int if it has the name of a model's number field. With a field
// `pages`, `var pages: Float by remember { mutableStateOf(0f) }` becomes `var pages: Int by
// remember { mutableStateOf(0) }`.
QString KotlinState::fixNumberState(const ScannedCode& source, const RepairContext& context)
{
    const QString numbers = fieldsOf(MobileApp::modelsOf(context.design, KotlinNames::naming), FieldType::Kind::number);
    // The start value needs a fraction or an `f`, so `mutableStateOf(0)` doesn't match. The match
    // ends with the closing parenthesis, which the `\z` below relies on.
    const QRegularExpression state = pattern(
        uR"(\bva[lr] (%1)(?:: \w+)? by remember\w*\s*\{\s*mutableStateOf(?:<\w+>)?\(\d+(?:\.\d+[fF]?|[fF])\))"_s.arg(
            numbers));
    return source.replaced(state, [&](const QRegularExpressionMatch& match) {
        // State that the code rounds itself or passes on as `value` keeps its type. A Slider, for
        // instance, takes a Float.
        if (source.contains(
                pattern(uR"((?<![\w.])(%1\.(toInt|roundToInt)\(|value = %1\s*[,)]))"_s.arg(match.captured(1)))))
            return match.captured();
        // The type can occur twice, behind the colon and in angle brackets. The start value loses
        // its fraction: `(2.75f)` becomes `(2)`.
        return match.captured()
            .replace(pattern(uR"(\b(Float|Double)\b)"_s), u"Int"_s)
            .replace(pattern(uR"(\((\d+)[.\dfF]*\)\z)"_s), u"(\\1)"_s);
    });
}

// Makes a local `val` a `var` if a later statement assigns to it, after tracing the assignment
// back to the declaration it refers to.
QString KotlinState::fixValReassignment(const ScannedCode& source, const RepairContext&)
{
    QHash<QString, QList<QRegularExpressionMatch>> declarations;
    // The third group stays empty without an initializer, as in `val total: Int`, which Kotlin
    // allows to be assigned later. Prepending puts the last declaration of a name first.
    for (const QRegularExpressionMatch& match :
         source.matches(pattern(uR"(\b(va[lr]) (\w+)(?:: [\w<>?., ]+?)?( = | by remember)?(?(3)|(?![\w:])))"_s)))
        declarations[match.captured(2)].prepend(match);

    Edits edits;
    // Only a name at the start of a statement counts, which excludes `item.name = …` and `val name
    // = …`.
    for (const QRegularExpressionMatch& assignment :
         source.matches(pattern(uR"((?:^|[{;]|->)[ \t]*\K(\w+) *[-+]?=(?!=))"_s))) {
        const qsizetype at = assignment.capturedStart();
        const qsizetype block = source.enclosing(at);
        // Between parentheses it names an argument, and `+=` adds to a mutable list that is a `val`.
        if (block < 0 || source.code().at(block) != u'{')
            continue;
        const bool isPlain = !assignment.captured().contains(pattern(u"[-+]"_s));
        for (const QRegularExpressionMatch& declaration : declarations.value(assignment.captured(1))) {
            const qsizetype start = declaration.capturedStart();
            // In a lambda of its own initializer the name still means what it meant before.
            const qsizetype next = source.code().indexOf(pattern(u"[{;\n]"_s), declaration.capturedEnd());
            if (!isInScope(source, start, at) || at < source.partner(next))
                continue;
            // Outside a function the name may mean a property of a lambda's receiver instead.
            const qsizetype home = source.enclosing(start);
            const bool isLocal = home >= 0 && !headOf(source, home).contains(pattern(uR"(\b(class|object)\b)"_s));
            // With `by remember`, even `+=` assigns a new value to the state and therefore needs a
            // `var`.
            if (isLocal && declaration.hasCaptured(3) && (isPlain || declaration.captured(3).contains(u"by")))
                edits.replace(start, start + 3, u"var"_s);
            // The nearest declaration in scope decides, even if it stays unchanged, because it
            // hides earlier ones with the same name.
            break;
        }
    }
    return edits.appliedTo(source.text());
}

// Turns arrays into lists where they hold state or models. Each occurrence is judged by the text
// around it, so `val board = arrayOf(1, 2)` stays an array.
QString KotlinState::fixArrays(const ScannedCode& source, const RepairContext& context)
{
    static const QHash<QString, QString> lists = {{u"Array"_s, u"List"_s},
                                                  {u"emptyArray"_s, u"emptyList"_s},
                                                  {u"arrayOf"_s, u"listOf"_s},
                                                  {u"toTypedArray"_s, u"toList"_s}};
    const QString models = anyOf(namesOf(MobileApp::modelsOf(context.design, KotlinNames::naming)));
    // Names of states whose declaration mentions an array or list on the same line. A later `books
    // = emptyArray()` then changes along with the declaration.
    const QString states = anyOf(captures(source, uR"(\bva[lr] (\w+).*\bmutableStateOf\b.*([aA]rray|List|listOf))"_s));
    const QRegularExpression holdsState = pattern(uR"(\bmutableStateOf\b|\A%1 =)"_s.arg(states));
    const QRegularExpression holdsModel = pattern(uR"(<%1|\bAppService\.getAll)"_s.arg(models));
    const QRegularExpression ofModels = pattern(uR"(\A(<%1|\(\s*%1\())"_s.arg(models));
    // The lookaheads leave the bracket out of the match, so that the match is a key of `lists`.
    // `Array(3) { … }` isn't matched.
    return source.replaced(pattern(uR"(\b(Array(?=<)|(emptyArray|arrayOf|toTypedArray)(?=[<(])))"_s),
                           [&](const QRegularExpressionMatch& match) {
                               QString head = headOf(source, match.capturedStart());
                               // What mutableStateOf is called with.
                               if (const qsizetype call = source.enclosing(match.capturedStart());
                                   head.isEmpty() && call >= 0 && source.code().at(call) == u'(')
                                   head = headOf(source, call);
                               // Includes the next line, because a model may only follow after a
                               // line break, as with `arrayOf(` above `Book(…)`.
                               const QString behind = source.code().mid(match.capturedEnd(), 200).section(u'\n', 0, 1);
                               // A single sign is enough. The last one recognizes a declared type
                               // such as `Array<String> by remember`, where no model is involved.
                               const bool isList = head.contains(holdsState) || head.contains(holdsModel) ||
                                                   behind.contains(ofModels) ||
                                                   behind.contains(pattern(uR"(\A<.*> by remember)"_s));
                               return isList ? lists[match.captured()] : match.captured();
                           });
}
