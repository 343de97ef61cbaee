#include "generators/mobile/kotlin/repair/ComposeControls.h"

#include "generators/mobile/kotlin/KotlinNames.h"
#include "generators/mobile/MobileValues.h"
#include "generators/mobile/repair/Call.h"
#include "generators/mobile/repair/CodeSearch.h"

#include <algorithm>

using namespace Qt::StringLiterals;
using namespace CodeSearch;

namespace {
/// Without the calls of a function of the app's own that has such a name.
QList<Call> composeCalls(const ScannedCode& source, const QString& names)
{
    const QStringList own = captures(source, uR"((?:\bfun |^import (?!androidx\.)[\w.]+\.)(%1)\b)"_s.arg(names));
    QList<Call> calls = Call::find(source, names);
    calls.removeIf([&](const Call& call) { return own.contains(call.name); });
    return calls;
}

QString indented(QString text, const QString& indentation)
{
    return text.replace(u'\n', u'\n' + indentation);
}

/// The text that a card shows of its category; empty when the model doesn't fit the card.
QString categoryOf(const EntityDefinition& model)
{
    QHash<QString, FieldDefinition> fields;
    for (const FieldDefinition& field : model.fields)
        fields[field.name] = field;
    const auto isText = [&](const QString& name) { return fields.contains(name) && fields[name].type == FieldType{}; };
    if (!isText(u"category"_s) || !isText(u"description"_s) || !fields.contains(u"amount"_s) ||
        !fields.contains(u"date"_s))
        return {};
    return fields[u"category"_s].isRequired ? u"category"_s : uR"(category ?: "")"_s;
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
        const qsizetype open = argument ? argument->valueStart() : skipBlanks(source, call.close + 1);
        const qsizetype close = source.partner(open);
        if (close < open || text.at(open) != u'{')
            continue;
        const QString line = u'\n' + indentationAt(source, call.start);
        const QString inner = line + u"    "_s;
        const QString label = text.sliced(open + 1, close - open - 1).trimmed();
        const QString spacer = u"Spacer(modifier = Modifier.width(8.dp))"_s;
        Edits removal;
        if (argument)
            call.remove(argument, removal);
        const QString control = indented(removal.appliedTo(text.first(call.close + 1)).sliced(call.start), u"    "_s);
        const QStringList row =
            call.name == u"Switch" ? QStringList{label, spacer, control} : QStringList{control, spacer, label};
        edits.replace(call.start, std::max(close, call.close) + 1,
                      u"Row(verticalAlignment = Alignment.CenterVertically) {"_s + inner + row.join(inner) + line +
                          u'}');
    }
    return edits.appliedTo(text);
}

QString ComposeControls::fixLazyColumnIssues(const ScannedCode& source, const RepairContext& context)
{
    Edits edits;
    for (const EntityDefinition& model : MobileApp::modelsOf(context.design, KotlinNames::naming)) {
        const QString category = categoryOf(model);
        if (category.isEmpty())
            continue;
        const QString lists = anyOf(captures(source, uR"(\bva[lr] (\w+).* by remember.*<%1>)"_s.arg(model.name)));
        for (const QRegularExpressionMatch& column : source.matches(pattern(uR"(\bLazyColumn\s*[({])"_s))) {
            qsizetype open = column.capturedEnd() - 1;
            if (source.code().at(open) == u'(')
                open = skipBlanks(source, source.partner(open) + 1);
            const qsizetype close = source.partner(open);
            const QRegularExpressionMatch grouped =
                pattern(uR"(\b(%1)\s*\.group(?:ing)?By\b)"_s.arg(lists)).match(source.code().mid(open, close - open));
            if (close < column.capturedEnd() || !grouped.hasMatch())
                continue;
            const QString list = grouped.captured(1);
            const QString item = list.size() > 4 && list.endsWith(u"List") ? list.chopped(4) : u"item"_s;
            const QString cards = MobileValues::fill(MobileFramework::kotlin, u"flat-list.inc"_s,
                                                     {{u"list"_s, list}, {u"item"_s, item}, {u"category"_s, category}});
            edits.replace(column.capturedStart(), close + 1,
                          indented(cards, indentationAt(source, column.capturedStart())));
        }
    }
    return edits.appliedTo(source.text());
}

QString ComposeControls::fixExperimentalComponents(const ScannedCode& source, const RepairContext&)
{
    const QString marker = u"ExperimentalMaterial3Api"_s;
    if (source.contains(pattern(u"@file:OptIn.*"_s + marker)))
        return source.text();
    const QList<Call> calls =
        composeCalls(source, u"ExposedDropdownMenuBox|DatePicker(?:Dialog)?|rememberDatePickerState|\\w*TopAppBar"_s);
    Edits edits;
    for (const QRegularExpressionMatch& function :
         source.matches(pattern(uR"(^((?:@\w+(?:\(.*\))?\s+)*)(?:(?:private|internal) )?fun [^(\n]+\()"_s))) {
        const qsizetype end = source.partner(source.code().indexOf(u'{', source.partner(function.capturedEnd() - 1)));
        const bool hasOne = std::ranges::any_of(
            calls, [&](const Call& call) { return call.start > function.capturedStart() && call.start < end; });
        if (!hasOne || function.captured(1).contains(marker))
            continue;
        // The annotation may stand only once.
        if (const qsizetype other = function.captured(1).indexOf(u"@OptIn("); other >= 0)
            edits.insert(function.capturedStart() + other + 7, marker + u"::class, "_s);
        else
            edits.insert(function.capturedStart(), u"@OptIn(%1::class)\n"_s.arg(marker));
    }
    return edits.appliedTo(source.text());
}

QString ComposeControls::fixLayoutArguments(const ScannedCode& source, const RepairContext&)
{
    Edits edits;
    for (const Call& call : composeCalls(source, u"(?:Elevated|Outlined)?Card|(?:Lazy)?(?:Column|Row)|Box"_s)) {
        const Call::Argument* elevation = call.argument(u"elevation");
        if (elevation && elevation->value.contains(pattern(uR"(\A[\d.]+\.dp\z)"_s))) {
            edits.replace(elevation->valueStart(), elevation->end,
                          u"CardDefaults.cardElevation(defaultElevation = %1)"_s.arg(elevation->value));
        }
        const Call::Argument* padding = call.argument(u"padding");
        if (!padding || !padding->value.startsWith(u"PaddingValues("))
            continue;
        const QString modifier = u".padding"_s + padding->value.sliced(padding->value.indexOf(u'('));
        if (const Call::Argument* other = call.argument(u"modifier")) {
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
        qsizetype block = blockAround(source, match.capturedStart());
        while (block >= 0 && headOf(source, block).contains(pattern(uR"(\A(if|else|for|when)\b|->\z)"_s)))
            block = blockAround(source, block);
        const bool isInColumn = headOf(source, block).contains(pattern(uR"(\bColumn ?(\(\))?\z)"_s));
        return isInColumn ? u".align(Alignment.CenterHorizontally)"_s : match.captured();
    });
}
