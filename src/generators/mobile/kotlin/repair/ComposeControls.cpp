/*
 * Rewrites composable calls whose arguments Material 3 doesn't accept. The passes that look at
 * calls get them from composeCalls(), collect their changes as positions in the unchanged source
 * and apply them together at the end, so that one change can't shift the place of another. The
 * alignment pass starts from each matching modifier instead and works outwards through the
 * enclosing blocks.
 */
#include "generators/mobile/kotlin/repair/ComposeControls.h"

#include "generators/mobile/repair/Call.h"
#include "generators/mobile/repair/CodeSearch.h"

#include <algorithm>

using namespace Qt::StringLiterals;
using namespace CodeSearch;

namespace {
/// Leaves out calls of the app's own functions with these names.
QList<Call> composeCalls(const ScannedCode& source, const QString& names)
{
    // A function counts as the app's own if the file declares it or imports it from outside
    // androidx. With `import org.acme.ui.Switch`, calls of `Switch` stay as they are, since its
    // parameters may differ from Material's.
    const QStringList ownFunctions =
        captures(source, uR"((?:\bfun |^import (?!androidx\.)[\w.]+\.)(%1)\b)"_s.arg(names));
    QList<Call> calls = Call::find(source, names);
    calls.removeIf([&](const Call& call) { return ownFunctions.contains(call.name); });
    return calls;
}

QString indented(QString text, const QString& indentation)
{
    return text.replace(u'\n', u'\n' + indentation);
}

} // namespace

QString ComposeControls::fixTextFieldIssues(const ScannedCode& source, const RepairContext&)
{
    Edits edits;
    for (const Call& call : composeCalls(source, u"(?:Outlined|Basic)?TextField"_s)) {
        if (const Call::Argument* click = call.argument(u"onClick"))
            call.remove(click, edits);
    }
    return edits.appliedTo(source.text());
}

QString ComposeControls::fixControlLabels(const ScannedCode& source, const RepairContext&)
{
    const QString& text = source.text();
    Edits edits;
    for (const Call& call : composeCalls(source, u"Switch|Checkbox"_s)) {
        const Call::Argument* argument = call.argument(u"label");
        // The label is either a named argument or a lambda behind the closing parenthesis, as in
        // `Checkbox(checked = done) { Text(title) }`.
        const qsizetype open = argument ? argument->valueStart() : skipWhitespace(source, call.close + 1);
        const qsizetype close = source.matchingBracket(open);
        // Without braces there is no content to move, for instance if `label` is given a variable.
        if (close < open || text.at(open) != u'{')
            continue;
        const QString line = u'\n' + indentationAt(source, call.start);
        const QString inner = line + u"    "_s;
        const QString label = text.sliced(open + 1, close - open - 1).trimmed();
        const QString spacer = u"Spacer(modifier = Modifier.width(8.dp))"_s;
        Edits removal;
        if (argument)
            call.remove(argument, removal);
        // The label lies behind call.start, so removing it doesn't move that position. Cutting at
        // the end of the call and then at its start leaves just the control.
        const QString control = indented(removal.appliedTo(text.first(call.close + 1)).sliced(call.start), u"    "_s);
        const QStringList row =
            call.name == u"Switch" ? QStringList{label, spacer, control} : QStringList{control, spacer, label};
        // A label argument ends before its call does, a trailing lambda after it. Replacing up to
        // the later end keeps the lambda from being left behind the row.
        edits.replace(call.start, std::max(close, call.close) + 1,
                      u"Row(verticalAlignment = Alignment.CenterVertically) {"_s + inner + row.join(inner) + line +
                          u'}');
    }
    return edits.appliedTo(text);
}

QString ComposeControls::fixLayoutArguments(const ScannedCode& source, const RepairContext&)
{
    Edits edits;
    for (const Call& call : composeCalls(source, u"(?:Elevated|Outlined)?Card|(?:Lazy)?(?:Column|Row)|Box"_s)) {
        const Call::Argument* elevation = call.argument(u"elevation");
        // Only a bare size such as `4.dp` is wrapped. A variable or an existing
        // `CardDefaults.cardElevation(…)` stays.
        if (elevation && elevation->value.contains(pattern(uR"(\A[\d.]+\.dp\z)"_s))) {
            edits.replace(elevation->valueStart(), elevation->end,
                          u"CardDefaults.cardElevation(defaultElevation = %1)"_s.arg(elevation->value));
        }
        const Call::Argument* padding = call.argument(u"padding");
        if (!padding || !padding->value.startsWith(u"PaddingValues("))
            continue;
        // Keeps the parentheses and what they contain: `PaddingValues(horizontal = 8.dp)` becomes
        // `.padding(horizontal = 8.dp)`.
        const QString modifier = u".padding"_s + padding->value.sliced(padding->value.indexOf(u'('));
        if (const Call::Argument* other = call.argument(u"modifier")) {
            // Compose applies modifiers in order, so padding at the end of the chain lies inside a
            // background set before it.
            edits.insert(other->end, modifier);
            call.remove(padding, edits);
        } else {
            edits.replace(padding->start, padding->end, u"modifier = Modifier"_s + modifier);
        }
    }
    return edits.appliedTo(source.text());
}

QString ComposeControls::fixColumnAlignment(const ScannedCode& source, const RepairContext&)
{
    return source.replaced(pattern(uR"(\.align\(Alignment\.Center\))"_s), [&](const QRegularExpressionMatch& match) {
        qsizetype block = enclosingBlock(source, match.capturedStart());
        // Branches and loops have no layout of their own, so the block around them decides.
        while (block >= 0 && headOf(source, block).contains(pattern(uR"(\A(if|else|for|when)\b|->\z)"_s)))
            block = enclosingBlock(source, block);
        // `LazyColumn` doesn't match, because no word boundary precedes its `Column`. In a Box,
        // `Alignment.Center` is valid and stays.
        const bool isInColumn = headOf(source, block).contains(pattern(uR"(\bColumn ?(\(\))?\z)"_s));
        return isInColumn ? u".align(Alignment.CenterHorizontally)"_s : match.captured();
    });
}
