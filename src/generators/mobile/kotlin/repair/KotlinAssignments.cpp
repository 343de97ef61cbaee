#include "generators/mobile/kotlin/repair/KotlinAssignments.h"

#include "generators/mobile/repair/CodeSearch.h"
#include "generators/mobile/repair/Edits.h"

using namespace Qt::StringLiterals;
using namespace CodeSearch;

QString fixValReassignment(const ScannedCode& source, const RepairContext&)
{
    QHash<QString, QList<QRegularExpressionMatch>> declarations;
    for (const QRegularExpressionMatch& match :
         source.matches(pattern(uR"(\b(va[lr]) (\w+)(?:: [\w<>?., ]+?)?( = | by remember)?(?(3)|(?![\w:])))"_s)))
        declarations[match.captured(2)].prepend(match);

    Edits edits;
    for (const QRegularExpressionMatch& assignment :
         source.matches(pattern(uR"((?:^|[{;]|->)[ \t]*\K(\w+) *[-+]?=(?!=))"_s))) {
        const qsizetype at = assignment.capturedStart();
        const qsizetype block = source.enclosing(at);
        // Between parentheses, `=` names an argument. `+=` may also add to a mutable list, which can stay a `val`.
        if (block < 0 || source.code().at(block) != u'{')
            continue;
        const bool isPlain = !assignment.captured().contains(pattern(u"[-+]"_s));
        for (const QRegularExpressionMatch& declaration : declarations.value(assignment.captured(1))) {
            const qsizetype start = declaration.capturedStart();
            // In a lambda inside its own initializer, the name still has its earlier meaning.
            const qsizetype next = source.code().indexOf(pattern(u"[{;\n]"_s), declaration.capturedEnd());
            if (!isInScope(source, start, at) || at < source.matchingBracket(next))
                continue;
            // Outside functions, the name may refer to a property of a lambda's receiver instead.
            const qsizetype scope = source.enclosing(start);
            const bool isLocal = scope >= 0 && !headOf(source, scope).contains(pattern(uR"(\b(class|object)\b)"_s));
            if (isLocal && declaration.hasCaptured(3) && (isPlain || declaration.captured(3).contains(u"by")))
                edits.replace(start, start + 3, u"var"_s);
            break;
        }
    }
    return edits.appliedTo(source.text());
}
