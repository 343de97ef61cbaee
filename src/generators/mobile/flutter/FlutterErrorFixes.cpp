/*
 * Repairs Dart files by matching the analyzer's messages against a table of rules, without asking
 * a model. Each rule pairs a pattern with a function that returns the whole text of the file,
 * changed or not. Rules run in the table's order, and each change is scanned again before the next
 * error is handled, so repairs build on one another. An error counts as fixed once its rule
 * changes the text; the analyzer isn't run here. The advice for a model is chosen separately, from
 * the same kind of patterns.
 */
#include "generators/mobile/flutter/FlutterErrorFixes.h"

#include "base/Log.h"
#include "generators/mobile/flutter/DartCode.h"
#include "generators/mobile/flutter/DartNames.h"
#include "generators/mobile/flutter/DartPackages.h"
#include "generators/mobile/MobileValues.h"

#include <algorithm>
#include <QDir>

using namespace Qt::StringLiterals;
using Match = const QRegularExpressionMatch&;

namespace {
// Holds only references, so it's valid just for the call that it's built for. A fix may read from
// it but mustn't keep it.
struct Fault
{
    const ScannedCode& source;
    const QString& error;
    const QString& path;
    const QList<PlannedFile>& plan;
};

// Shared by the rule and the advice, so that both recognize the same errors.
constexpr QStringView returnsNull = u"returned type 'null'|isn't returnable|type 'null' can't be returned";

bool errorMatches(const QString& error, QStringView pattern)
{
    // The pattern is a regular expression, so special characters in a trigger have to be escaped
    // to be taken literally.
    return error.contains(QRegularExpression(pattern.toString(), QRegularExpression::CaseInsensitiveOption));
}

QString relativePath(const QString& importer, const QString& imported)
{
    // The leading slashes make both paths absolute, so the working directory plays no part. From
    // lib/screens/home.dart, lib/models/a.dart becomes ../models/a.dart.
    return QFileInfo(u'/' + importer).dir().relativeFilePath(u'/' + imported);
}

/// Adds an import after the last one, unless the file is already imported.
QString withImport(const ScannedCode& source, const QString& uri)
{
    static const QRegularExpression import(uR"(\bimport\s+['"]([^'"]*)['"][^;]*;)"_s);
    const QList<QRegularExpressionMatch> imports = source.matches(import);
    // Only the last part of the path is compared, because one file can be imported by a relative
    // path or by a package URI. Another file with the same name therefore counts as imported too.
    const auto name = [](const QString& path) { return path.section(u'/', -1); };
    if (imports.isEmpty() ||
        std::ranges::any_of(imports, [&](Match match) { return name(match.captured(1)) == name(uri); }))
        return source.text();
    return QString(source.text()).insert(imports.last().capturedEnd(), u"\nimport '%1';"_s.arg(uri));
}

QString fixImportPaths(const Fault& fault)
{
    // The match ends at the closing quote, so `as` or `show` after it is kept. All such imports in
    // the file are changed at once, not just the one in the error.
    static const QRegularExpression import(uR"(\bimport\s+(['"])(lib/[^'"]+)\1)"_s);
    return fault.source.replaced(import, [&](Match match) {
        return u"import %1%2%1"_s.arg(match.captured(1), relativePath(fault.path, match.captured(2)));
    });
}

/// The argument that gives a widget something to show. Empty for an unknown widget.
QString defaultContent(const QString& widget)
{
    // Every content starts with the parameter's name and a colon, which fixMissingContent compares
    // with the error. The widgets are split into whole names, so that `Button` doesn't match
    // `TextButton`.
    static const std::pair<QString, QString> rows[] = {
        {u"ElevatedButton TextButton OutlinedButton"_s, u"child: const Text('Button')"_s},
        {u"IconButton"_s, u"icon: const Icon(Icons.add)"_s},
        {u"Expanded Flexible Center Padding Align SizedBox DecoratedBox ConstrainedBox FittedBox AspectRatio InkWell GestureDetector Tooltip Hero"_s,
         u"child: const SizedBox()"_s},
        {u"Scaffold"_s, u"body: const Center(child: Text('Content'))"_s}};
    const auto row =
        std::ranges::find_if(rows, [&](const auto& any) { return any.first.split(u' ').contains(widget); });
    return row == std::end(rows) ? QString() : row->second;
}

/// Adds the missing content to the widget on the error's line, or on the closest of the five lines above that has one.
QString fixMissingContent(const Fault& fault)
{
    static const QRegularExpression position(uR"(\.dart:(\d{1,9}):\d)"_s);
    static const QRegularExpression parameter(u"'(child|body|icon)' is required"_s);
    static const QRegularExpression call(uR"(\b([A-Z]\w*)\()"_s);
    const ScannedCode& source = fault.source;
    const QString name = parameter.match(fault.error).captured(1);
    // An error without a position gives 0, and the loop below doesn't run. Nine digits at most
    // always fit into an int.
    const int errorLine = position.match(fault.error).captured(1).toInt();
    const QList<QStringView> lines = QStringView(source.code()).split(u'\n');
    bool hasWidget = false;
    for (int number = errorLine; !hasWidget && number > 0 && number >= errorLine - 5; --number) {
        const QStringView line = lines.value(number - 1);
        for (Match match : call.globalMatch(line.toString())) {
            const QString content = defaultContent(match.captured(1));
            // The line is a view into the code's own buffer, so the distance between the two
            // pointers is the line's offset. Adding the end of the match, minus one, gives the
            // opening bracket. Copying the lines into strings would break this.
            const qsizetype open = line.data() - source.code().data() + match.capturedEnd() - 1;
            const qsizetype close = source.matchingBracket(open);
            hasWidget |= !content.isEmpty();
            // This requires that the widget takes the parameter from the error, that its bracket
            // is closed, and that it doesn't have the argument yet.
            if (content.startsWith(name + u':') && close > open && DartCode::namedArgument(source, open, name) < 0) {
                // `Scaffold()` and `TextButton(onPressed: f,)` need no further comma, but
                // `TextButton(onPressed: f)` does. The content has no line break, so the line
                // numbers of the remaining errors stay right.
                const bool isSeparated = u"(,"_s.contains(DartCode::before(source, close).back());
                return QString(source.text()).insert(close, isSeparated ? content : u", "_s + content);
            }
        }
    }
    return source.text();
}

QString fixIconName(const Fault& fault)
{
    // The end of the name is left open, so Icons.close_circle_outlined becomes
    // Icons.cancel_outlined.
    static const QRegularExpression icon(uR"(\bIcons\.close_circle)"_s);
    return fault.source.replaced(icon, [](Match) { return u"Icons.cancel"_s; });
}

QString fixTextStyles(const Fault& fault)
{
    // The prefix may contain `!` or `?`, as in `textTheme!.headline6`, and is kept. Names that
    // aren't in the table stay as they are.
    static const QRegularExpression style(uR"(([tT]extTheme\s*[!?]?\.)(\w+))"_s);
    static const QHash<QString, QString> names = {
        {u"headline1"_s, u"displayLarge"_s},  {u"headline2"_s, u"displayMedium"_s},
        {u"headline3"_s, u"displaySmall"_s},  {u"headline4"_s, u"headlineMedium"_s},
        {u"headline5"_s, u"headlineSmall"_s}, {u"headline6"_s, u"titleLarge"_s},
        {u"subtitle1"_s, u"titleMedium"_s},   {u"subtitle2"_s, u"titleSmall"_s},
        {u"bodyText1"_s, u"bodyLarge"_s},     {u"bodyText2"_s, u"bodyMedium"_s},
        {u"caption"_s, u"bodySmall"_s},       {u"button"_s, u"labelLarge"_s},
        {u"overline"_s, u"labelSmall"_s}};
    return fault.source.replaced(
        style, [](Match match) { return match.captured(1).append(names.value(match.captured(2), match.captured(2))); });
}

QString removeSafeAreaPadding(const Fault& fault)
{
    // The value may contain brackets with commas inside.
    static const QRegularExpression padding(uR"(\bSafeArea\(\s*padding:(?:[^(),]++|(\((?:[^()]++|(?1))*\)))+,\s*)"_s);
    // The group calls itself for nested brackets, so the commas in `EdgeInsets.only(top: 1, left:
    // 2)` don't end the value. Only a padding that comes first and is followed by a comma is
    // removed.
    return fault.source.replaced(padding, [](Match) { return u"SafeArea("_s; });
}

QString fixNullableReturn(const Fault& fault)
{
    static const QRegularExpression lookup(uR"(\.firstWhere\()"_s);
    static const QRegularExpression fallback(uR"(,\s*orElse:\s*\(\)\s*=>\s*null\s*,?\s*\z)"_s);
    ScannedCode source = fault.source;
    const QList<QRegularExpressionMatch> calls = source.matches(lookup);
    // Going from the last call to the first keeps the offsets of the earlier ones valid while the
    // text changes. A call nested in another's condition is replaced first, and the outer closing
    // bracket is then looked up in the new source.
    for (auto call = calls.rbegin(); call != calls.rend(); ++call) {
        const qsizetype begin = call->capturedEnd();
        const qsizetype close = source.matchingBracket(begin - 1);
        // The fallback has to be the last argument, so where it starts is also the length of the
        // condition. In `b.firstWhere(a, orElse: () => null)`, begin is 13, close is 34 and length
        // is 1, and the characters from 1 to 34 become `.where(a).firstOrNull`.
        const qsizetype length = close < 0 ? -1 : source.code().sliced(begin, close - begin).indexOf(fallback);
        if (length >= 0) {
            const QString filter = u".where(%1).firstOrNull"_s.arg(source.text().sliced(begin, length));
            source = {QString(source.text()).replace(call->capturedStart(), close + 1 - call->capturedStart(), filter),
                      Syntax::dart};
        }
    }
    // If no call was replaced, the text has to stay the same, since an added import alone would
    // count as a fix.
    return source.text() == fault.source.text() ? source.text()
                                                : withImport(source, u"package:collection/collection.dart"_s);
}

QString importScreen(const Fault& fault)
{
    static const QRegularExpression undefined(uR"(The method '(\w+)' isn't defined)"_s);
    // The analyzer takes a call to an unknown class for a method, so the name may be that of a
    // screen. The slash makes the whole file name match: DetailScreen finds /detail_screen.dart
    // but not my_detail_screen.dart.
    const QString ending = u'/' + DartNames::fileName(undefined.match(fault.error).captured(1));
    for (const PlannedFile& file : fault.plan) {
        if (file.role == FileRole::screen && file.path.endsWith(ending) && file.path != fault.path)
            return withImport(fault.source, relativePath(fault.path, file.path));
    }
    return fault.source.text();
}

/// Rules that use the line number of an error have to come before those that add or remove lines.
constexpr struct Rule
{
    QStringView trigger;
    QString (*fix)(const Fault&);
    QStringView success;
} rules[] = {
    // import 'lib/models/a.dart'; → import '../models/a.dart';
    {u"target of uri doesn't exist", fixImportPaths, u"Fixed import paths"},
    // TextButton(onPressed: f) → TextButton(onPressed: f, child: const Text('Button'))
    {u"'child' is required", fixMissingContent, u"Fixed missing child"},
    // Scaffold() → Scaffold(body: const Center(child: Text('Content')))
    {u"'body' is required", fixMissingContent, u"Fixed missing body"},
    // IconButton(onPressed: f) → IconButton(onPressed: f, icon: const Icon(Icons.add))
    {u"'icon' is required", fixMissingContent, u"Fixed missing icon"},
    // TextButton.styleFrom(primary: a) → TextButton.styleFrom(foregroundColor: a)
    {u"named parameter 'primary' isn't defined",
     [](const Fault& fault) { return DartCode::renamePrimary(fault.source); },
     u"Fixed deprecated 'primary' -> 'backgroundColor'"},
    {u"close_circle", fixIconName, u"Fixed invalid icon name: close_circle → cancel"},
    // theme.textTheme.caption → theme.textTheme.bodySmall
    {u"headline|bodytext|subtitle|caption|'TextTheme'", fixTextStyles, u"Fixed deprecated TextTheme styles"},
    // SafeArea(padding: EdgeInsets.only(top: 1), child: a) → SafeArea(child: a)
    {u"padding.*isn't defined", removeSafeAreaPadding, u"Fixed SafeArea padding error by removing parameter"},
    // b.firstWhere((t) => t.id == id, orElse: () => null) → b.where((t) => t.id == id).firstOrNull
    {returnsNull, fixNullableReturn, u"Fixed nullable return type"},
    // import 'a.dart'; → import 'a.dart'; import 'detail_screen.dart';
    {u"method.*isn't defined", importScreen, u"Added missing screen import"},
};
} // namespace

std::optional<QString> FlutterErrorFixes::applyDeterministicFix(const QString& text, QStringList errors,
                                                                const QString& path, const QList<PlannedFile>& plan)
{
    ScannedCode source(text, Syntax::dart);
    for (const Rule& rule : rules) {
        // The condition has a side effect: it replaces the source while the list is being
        // filtered. Two errors about a missing child are thus fixed one after the other, the
        // second in the text that the first produced.
        errors.removeIf([&](const QString& error) {
            const QString fixed =
                errorMatches(error, rule.trigger) ? rule.fix({source, error, path, plan}) : source.text();
            // An error that its rule couldn't fix stays in the list, so that a later rule with a
            // matching trigger can still try.
            if (fixed == source.text())
                return false;
            logLine(u"✅ [FlutterValidation] %1"_s.arg(rule.success));
            source = {fixed, Syntax::dart};
            return true;
        });
    }
    if (!errors.isEmpty())
        logLine(u"⚠️ [FlutterValidation] No deterministic fix matched for %1 error(s)"_s.arg(errors.size()));
    return source.text() == text ? std::nullopt : std::optional(source.text());
}

QString FlutterErrorFixes::getErrorFixGuidance(const QStringList& errors)
{
    // True if at least one error matches, so an empty list turns off every piece of advice.
    const auto anyErrorMatches = [&](QStringView pattern) {
        return std::ranges::any_of(errors, [&](const QString& error) { return errorMatches(error, pattern); });
    };
    // The lookahead lets `datetime` stand before or after `can't be assigned`, because the
    // analyzer may name the type on either side. Both have to be in the same error.
    return MobileValues::fill(MobileFramework::flutter, u"prompts/repair-advice.txt"_s,
                              {{u"mixesDates"_s, anyErrorMatches(u"^(?=.*datetime).*can't be assigned")},
                               {u"lacksPackage"_s, std::ranges::any_of(errors, DartPackages::isMissingPackage)},
                               {u"returnsNull"_s, anyErrorMatches(returnsNull)}});
}
