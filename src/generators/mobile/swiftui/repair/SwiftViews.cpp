#include "generators/mobile/swiftui/repair/SwiftViews.h"

#include "codegen/names/NamesOf.h"
#include "generators/mobile/repair/Call.h"
#include "generators/mobile/repair/CodeSearch.h"
#include "generators/mobile/swiftui/SwiftNames.h"

using namespace Qt::StringLiterals;
using namespace CodeSearch;

namespace {
QString plannedViews(const RepairContext& context)
{
    return anyOf(namesOf(MobileApp(context.design, SwiftNames::naming).screens));
}
} // namespace

QString SwiftViews::fixPresentationMode(const ScannedCode& source, const RepairContext&)
{
    const QString declaration = uR"(@Environment\(\\\.presentationMode\) (?:private )?var )"_s;
    const QString name = anyOf(captures(source, declaration + uR"((\w+))"_s));
    if (source.contains(pattern(uR"((?<!var |[\w.])%1(?!\.wrappedValue\.dismiss\(\)))"_s.arg(name))))
        return source.text();
    return source.replaced(
        pattern(uR"((%1%2(?:: Binding<\w+>)?)|\b%2\.wrappedValue\.dismiss\(\))"_s.arg(declaration, name)),
        [](const QRegularExpressionMatch& match) {
            return match.hasCaptured(1) ? uR"(@Environment(\.dismiss) private var dismiss)"_s : u"dismiss()"_s;
        });
}

QString SwiftViews::fixPickerState(const ScannedCode& source, const RepairContext&)
{
    Edits edits;
    for (const Call& call : Call::find(source, u"DatePicker|ColorPicker"_s)) {
        const Call::Argument* selection = call.argument(u"selection");
        if (!selection || !selection->value.contains(pattern(uR"(\A\$\w+\z)"_s)))
            continue;
        const bool isDate = call.name == u"DatePicker";
        const QString wrong = isDate ? uR"(\s*:\s*Date\?(?:\s*=\s*nil)?)"_s : uR"re((?:: String)? = "[#\w]*")re"_s;
        for (const QRegularExpressionMatch& state :
             source.matches(pattern(uR"(@State (?:private )?var %1(%2))"_s.arg(selection->value.sliced(1), wrong)))) {
            if (isInScope(source, state.capturedStart(), call.start))
                edits.replace(state.capturedStart(1), state.capturedEnd(),
                              isDate ? u": Date = Date()"_s : u": Color = .white"_s);
        }
    }
    return edits.appliedTo(source.text());
}

QString SwiftViews::fixViewInstantiation(const ScannedCode& source, const RepairContext& context)
{
    Edits edits;
    for (const Call& call : Call::find(source, plannedViews(context))) {
        QStringList remainingArguments;
        for (const Call::Argument& argument : call.arguments) {
            const bool isBinding = argument.value.contains(pattern(uR"(\A(\$[^\d]|\.constant\())"_s));
            const bool isUnnecessary = call.name.contains(pattern(uR"(\AAdd\p{Lu})"_s)) && call.arguments.size() == 1 &&
                                       argument.label != u"item" && argument.value.contains(pattern(uR"(\A\w+\z)"_s));
            if (!isBinding && !isUnnecessary)
                remainingArguments << source.text().sliced(argument.start, argument.end - argument.start);
        }
        if (remainingArguments.size() < call.arguments.size())
            edits.replace(call.open + 1, call.close, remainingArguments.join(u", "));
    }
    return edits.appliedTo(source.text());
}

QString SwiftViews::fixBindingToState(const ScannedCode& source, const RepairContext& context)
{
    static const QHash<QString, QString> defaults = {{u"Bool"_s, u"false"_s},
                                                     {u"String"_s, u"\"\""_s},
                                                     {u"Int"_s, u"0"_s},
                                                     {u"Double"_s, u"0"_s},
                                                     {u"Date"_s, u"Date()"_s}};
    return source.replaced(
        pattern(uR"(@Binding\s+(?:private )?var\s+(\w+)\s*:\s*(\[\w+\]|\w+)(\??)(?=[ \t]*(;|//|$)))"_s),
        [&](const QRegularExpressionMatch& match) {
            const QString owner = headOf(source, source.enclosing(match.capturedStart()));
            if (!owner.contains(pattern(u"struct "_s + plannedViews(context))))
                return match.captured();
            const QString type = match.captured(2);
            const QString value = match.capturedLength(3) > 0 ? QString()
                                  : type.startsWith(u'[')     ? u"[]"_s
                                                              : defaults.value(type);
            return u"@State private var %1: %2%3"_s.arg(match.captured(1), type,
                                                        value.isEmpty() ? u"? = nil"_s : u" = %1"_s.arg(value));
        });
}
