#include "generators/mobile/flutter/FlutterRepairs.h"

#include "generators/mobile/flutter/DartApp.h"
#include "generators/mobile/flutter/DartCode.h"
#include "generators/mobile/repair/BracketRepairs.h"
#include "generators/mobile/repair/ReplyCheck.h"

using namespace Qt::StringLiterals;

namespace {
constexpr auto multiline = QRegularExpression::MultilineOption;
/// Matches all of `widget.task`, not just its last name.
const QString receiver = uR"((?<![\w.$])\w+(?:[!?]?\.\w+)*)"_s;

QString removeDuplicateClassDeclarations(const ScannedCode& source, const RepairContext& context)
{
    static const QRegularExpression header(uR"(^[ \t]*class\s+(\w+)[^{;\n]*(?:\n(?![ \t]*class\b)[^{;\n]*)*\{?)"_s,
                                           multiline);
    const QString& code = source.code();
    QSet<QString> names;
    QString text;
    qsizetype copiedEnd = 0;
    QRegularExpressionMatch previous;
    for (const QRegularExpressionMatch& match : header.globalMatch(code)) {
        const QRegularExpressionMatch earlier = std::exchange(previous, match);
        if (!names.contains(match.captured(1))) {
            names << match.captured(1);
            continue;
        }
        if (match.capturedStart() < copiedEnd)
            continue;
        const bool isHeaderOnly =
            earlier.captured(1) == match.captured(1) &&
            QStringView(code).first(match.capturedStart()).sliced(earlier.capturedEnd()).trimmed().isEmpty();
        const qsizetype last = isHeaderOnly ? match.capturedEnd() - 1 : source.matchingBracket(match.capturedEnd() - 1);
        // Also remove the line break before the duplicate. If its body was cut off, remove everything up to the end.
        text += QStringView(source.text()).first(match.capturedStart() - 1).mid(copiedEnd);
        copiedEnd = last < 0 ? code.size() : last + 1;
    }
    if (copiedEnd == 0)
        return source.text();
    // If a class was begun twice, it may also have been closed twice.
    return BracketRepairs::removeExtraClosingBraces({text + source.text().sliced(copiedEnd), Syntax::dart}, context);
}

/// Removes methods without a body, except from abstract classes and mixins.
QString removeInterfaceStyleMethods(const ScannedCode& source, const RepairContext&)
{
    static const QRegularExpression signature(
        uR"(^(?:[ \t]*@override\n)?[ \t]*(Future<[^>\n]+>\??|void|bool|int|double|List<[^>\n]+>|Map<[^>\n]+>|[A-Z]\w*) +\w+ *\([^)\n]*\) *;$\n?)"_s,
        multiline);
    static const QRegularExpression plainClass(uR"(^(final |base )?class [^{};]*\z)"_s, multiline);
    return source.replaced(signature, [&](const QRegularExpressionMatch& match) {
        const qsizetype body = source.enclosing(match.capturedStart());
        return body < 0 || source.code().first(body).right(300).contains(plainClass) ? QString() : match.captured();
    });
}

/// If a constant has the same name as a static method of its class, adds "Data" to it.
QString fixDuplicateIdentifiers(const ScannedCode& source, const RepairContext&)
{
    static const QRegularExpression constant(uR"(\bstatic\s+(?:final|const)\s+\w+(?:<[^=;(]+>)?\s+(\w+)\s*=)"_s);
    static const QRegularExpression method(uR"(\bstatic\s+\w+(?:<[^=;(]+>)?\s+(\w+)\s*\()"_s);
    QMultiHash<QString, qsizetype> methods;
    for (const QRegularExpressionMatch& match : source.matches(method))
        methods.insert(match.captured(1), match.capturedStart());
    QStringList names;
    for (const QRegularExpressionMatch& match : source.matches(constant)) {
        for (const qsizetype other : methods.values(match.captured(1))) {
            if (source.enclosing(other) == source.enclosing(match.capturedStart()))
                names << match.captured(1);
        }
    }
    if (names.isEmpty())
        return source.text();
    const QRegularExpression use(
        uR"(\bstatic\s+(?:final|const)\s[^=;(]*\b(?:%1)(?=\s*=)|\b(?:%1)(?=\[|\.(?:entries|keys|values|length|isEmpty|isNotEmpty)\b))"_s
            .arg(names.join(u'|')));
    return source.replaced(use, [](const QRegularExpressionMatch& match) { return match.captured().append(u"Data"); });
}

/// Only `Map.map` passes two parameters to its callback, so the one that the body doesn't use is removed. If the body
/// uses both, no rule can fix the call.
QString fixIncorrectMapCallback(const ScannedCode& source, const RepairContext&)
{
    static const QRegularExpression callback(uR"(\.map(\()\((\w+),\s*(\w+)\)\s*=>)"_s);
    return source.replaced(callback, [&](const QRegularExpressionMatch& match) {
        const qsizetype close = source.matchingBracket(match.capturedStart(1));
        const QString body = source.text().mid(match.capturedEnd(), close - match.capturedEnd());
        const auto uses = [&](int group) {
            return body.contains(QRegularExpression(uR"(\b%1\b)"_s.arg(match.captured(group))));
        };
        if (close < 0 || body.contains(u"MapEntry") || (uses(2) && uses(3)))
            return match.captured();
        return u".map((%1) =>"_s.arg(match.captured(uses(3) ? 3 : 2));
    });
}

/// Adds "?? false" to the first group of each match, if that's a whole condition and not the
/// end of a comparison or sum.
QString withDefaultFalse(const ScannedCode& source, const QRegularExpression& condition)
{
    static const QRegularExpression opening(uR"((^|[(\[{,;:!]|(?<![=!<>])=|=>|&&|\|\||(?<!\?)\?|\breturn)\z)"_s);
    return source.replaced(condition, [&](const QRegularExpressionMatch& match) {
        const bool isComplete = DartCode::before(source, match.capturedStart()).contains(opening);
        return isComplete ? u"(%1 ?? false) ?"_s.arg(match.captured(1)) : match.captured();
    });
}

QString fixNullableMapAccess(const ScannedCode& source, const RepairContext&)
{
    static const QRegularExpression lookup(uR"((%1\[[^\[\]]+\])\s*\?(?![.?\[]))"_s.arg(receiver));
    return withDefaultFalse(source, lookup);
}

/// In Dart, a field stays nullable even after a test for null.
QString fixEmptinessTests(const ScannedCode& source, const RepairContext&)
{
    static const QRegularExpression test(uR"((%1\.\w+)\s*!=\s*null\s*&&\s*\1\.isNotEmpty\b)"_s.arg(receiver));
    static const QRegularExpression operatorBefore(uR"((&&|\|\|)\z)"_s);
    static const QRegularExpression operatorAfter(uR"(\A\s*(&&|\|\||[=!]=))"_s);
    return source.replaced(test, [&](const QRegularExpressionMatch& match) {
        // ?? binds less tightly than these operators, and would swallow the rest of the condition.
        const bool needsBrackets = DartCode::before(source, match.capturedStart()).contains(operatorBefore) ||
                                   source.code().mid(match.capturedEnd(), 200).contains(operatorAfter);
        return (needsBrackets ? u"(%1?.isNotEmpty ?? false)"_s : u"%1?.isNotEmpty ?? false"_s).arg(match.captured(1));
    });
}

/// Adds defaults for optional fields: text that is shown, and flags that choose between strings.
QString fixNullablePropertyAccess(const ScannedCode& source, const RepairContext& context)
{
    QStringList texts;
    QStringList flags;
    for (const DartModel& model : DartApp(context.design).models) {
        for (const DartField& field : model.fields) {
            if (!field.isRequired && field.kind == FieldType::Kind::string)
                texts << field.name;
            else if (!field.isRequired && field.kind == FieldType::Kind::boolean)
                flags << field.name;
        }
    }
    QString text = source.text();
    if (!texts.isEmpty()) {
        const QRegularExpression shown(uR"(\bText\(\s*%1\.(?:%2)(?=\s*,))"_s.arg(receiver, texts.join(u'|')));
        text = source.replaced(shown,
                               [](const QRegularExpressionMatch& match) { return match.captured().append(u" ?? ''"); });
    }
    if (flags.isEmpty())
        return text;
    return withDefaultFalse({text, Syntax::dart},
                            QRegularExpression(uR"((%1\.(?:%2))\s*\?(?=\s*'))"_s.arg(receiver, flags.join(u'|'))));
}
} // namespace

const QList<RepairPass>& flutterRepairs()
{
    static const QList<RepairPass> passes = {
        // class A { int a = 1; } class A extends B { … } → class A { int a = 1; }
        {u"Removing duplicate class declaration"_s, removeDuplicateClassDeclarations},
        // class A { Future<void> load(); } → class A { }
        {u"Removing interface-style method declaration(s)"_s, removeInterfaceStyleMethods},
        // class A {} } → class A {}
        {u"Removed extra closing brace"_s, BracketRepairs::removeExtraClosingBraces},
        // static const all = []; static int all() => 1; → static const allData = []; static int all() => 1;
        {u"Renaming duplicate identifier"_s, fixDuplicateIdentifiers},
        // items.map((item, index) => Text(item)) → items.map((item) => Text(item))
        {u"Fixed incorrect .map() two-parameter callback -> single parameter"_s, fixIncorrectMapCallback},
        // ElevatedButton.styleFrom(primary: a) → ElevatedButton.styleFrom(backgroundColor: a)
        {u"Fixed deprecated 'primary' -> 'backgroundColor'"_s,
         [](const ScannedCode& source, const RepairContext&) { return DartCode::renamePrimary(source); }},
        // data['on'] ? 'Yes' : 'No' → (data['on'] ?? false) ? 'Yes' : 'No'
        {u"Fixed nullable map access"_s, fixNullableMapAccess},
        // task.tags != null && task.tags.isNotEmpty → task.tags?.isNotEmpty ?? false
        {u"Fixed nullable emptiness test"_s, fixEmptinessTests},
        // Text(task.notes, maxLines: 1) → Text(task.notes ?? '', maxLines: 1)
        {u"Fixed nullable property access"_s, fixNullablePropertyAccess},
        // for (;;) g([h(1); → for (;;) g([h(1)]);
        {u"Auto-balancing braces"_s, BracketRepairs::closeBrackets},
    };
    return passes;
}

bool isValidDartResponse(const ScannedCode& reply)
{
    static const ReplyCheck check{
        .logTag = u"FlutterSupport"_s,
        .language = u"Dart"_s,
        .keyword = QRegularExpression(u"(import|class|void|final|var|const) "_s),
        .view = QRegularExpression(u"extends State(less|ful)Widget"_s),
        .content = QRegularExpression(
            uR"((Text|Center|Padding|Icon)\(|Scaffold|Container|Column|Row|TextField|ListView|MaterialApp|CupertinoApp|AppBar)"
            uR"(|(Elevated|Text|Outlined|Icon|FloatingAction|Dropdown)Button|BottomNavigationBar|Drawer|NavigationRail|TabBar)"
            uR"(|Stack|Expanded|Flexible|SizedBox|Wrap|GridView|(SingleChild|Custom)ScrollView|SafeArea|GestureDetector|InkWell)"
            uR"(|Card|ListTile|Image|CircularProgressIndicator|Form|Checkbox|Switch|AlertDialog|SnackBar|BottomSheet)"_s),
        .emptyView = u"Flutter Widget has no actual widget content"_s,
    };
    return check.passes(reply.code());
}
