/*
 * Compares the signature and package that a screen's source declares with those that the app's
 * design calls for. `headOfScreen` finds the function and splits its parameter list, and both the
 * check and the repair of parameters work from the resulting `Head`. They divide the work:
 * `rejectionReason` reports declared parameters that don't fit, while `addParameters` fills in
 * absent ones. `fixPackage` is independent of them and derives the package from the file's path.
 */
#include "generators/mobile/kotlin/repair/ScreenHead.h"

#include "codegen/names/NamesOf.h"
#include "generators/mobile/kotlin/KotlinNames.h"
#include "generators/mobile/kotlin/KotlinTemplates.h"
#include "generators/mobile/repair/CodeSearch.h"

#include <algorithm>

using namespace Qt::StringLiterals;
using namespace CodeSearch;

namespace {
// An empty `Head` needs no special handling: with nothing expected and nothing declared,
// `rejectionReason` finds no problem and `addParameters` returns the text unchanged.
// `headOfScreen` fills the first two fields by position, so their order matters.
struct Head
{
    QString function = {};
    QList<ScreenParameter> expected = {};
    qsizetype open = 0;                    ///< the function's opening parenthesis
    qsizetype end = 0;                     ///< after the function's last parameter
    QHash<QString, QString> declared = {}; ///< types and defaults, by parameter name
};

/// Where a parameter ends: at the comma or parenthesis after it. Commas between type arguments don't count.
qsizetype endOfParameter(const ScannedCode& source, qsizetype start)
{
    qsizetype end = source.endOfArgument(start);
    const auto isInTypeArguments = [&] {
        // The `>` of an arrow closes nothing. In `Pair<(Int) -> Unit, String>`, counting it would
        // balance the `<` and end the parameter at the comma.
        const QString code = source.code().sliced(start, end - start).remove(u"->"_s);
        return code.count(u'<') > code.count(u'>');
    };
    // `counts: Map<String, Int>` first stops after `String` with one `<` open, so the search goes
    // on behind that comma. At a closing parenthesis it ends even if the count is uneven, as a `<`
    // in a default value may be a comparison.
    while (isInTypeArguments() && source.code().mid(end, 1) == u",")
        end = source.endOfArgument(end + 1);
    return end;
}

/// The signature of the screen's function. Empty if the source doesn't have that function.
Head headOfScreen(const ScannedCode& source, const RepairContext& context)
{
    // The position among the design's screens also selects the entry in `app.screens`, so both
    // lists must have the same order.
    const qsizetype index = namesOf(context.design.screens).indexOf(context.file.subject);
    if (index < 0 || context.file.role != FileRole::screen)
        return {};
    const MobileApp app(context.design, KotlinNames::naming);
    Head head{app.screens[index].name, KotlinTemplates::parametersOf(app.screens[index], app)};
    const QRegularExpressionMatch function = pattern(uR"(\bfun\s+%1\s*\()"_s.arg(head.function)).match(source.code());
    if (!function.hasMatch())
        return {};
    head.open = function.capturedEnd() - 1;
    head.end = head.open + 1;
    for (qsizetype at = skipWhitespace(source, head.open + 1); at < source.matchingBracket(head.open);) {
        const qsizetype end = endOfParameter(source, at);
        const QString parameter = source.code().sliced(at, end - at).trimmed();
        // Ends right after the parameter's own text, before any trailing comma. New parameters
        // inserted here, with a comma in front, leave that trailing comma valid.
        head.end = at + parameter.size();
        // Only the first colon separates the name, so `onOpen: (id: String) -> Unit = {}` is
        // stored under `onOpen` with everything after that colon, including the default.
        head.declared[parameter.section(u':', 0, 0).trimmed()] = parameter.section(u':', 1).trimmed();
        at = skipWhitespace(source, end + 1);
    }
    return head;
}
} // namespace

QString ScreenHead::rejectionReason(const ScannedCode& source, const RepairContext& context)
{
    const Head head = headOfScreen(source, context);
    for (const auto& [name, declaration] : head.declared.asKeyValueRange()) {
        const auto expected = std::ranges::find(head.expected, name, &ScreenParameter::name);
        const bool isKnown = expected != head.expected.end();
        // The parameters of a lambda may have names.
        const QString type = QString(declaration).remove(pattern(uR"(\w+:|\s)"_s));
        // A known parameter must begin with the expected type, which leaves room for a default:
        // `(note: Note) -> Unit = {}` is compared as `(Note)->Unit={}`. An unknown one passes if
        // it has a default, because the caller can then omit it. If several don't fit, the hash's
        // order decides which one is reported.
        if (isKnown ? !type.startsWith(QString(expected->type).remove(u' ')) : !declaration.contains(u'='))
            return u"Nothing passes the parameter \"%2: %3\" to %1. Declare the parameters that it gets as the "
                   "skeleton does, and give all others a default value."_s.arg(head.function, name, declaration);
    }
    return {};
}

QString ScreenHead::addParameters(const ScannedCode& source, const RepairContext& context)
{
    const Head head = headOfScreen(source, context);
    QStringList missing;
    for (const ScreenParameter& parameter : head.expected) {
        if (!head.declared.contains(parameter.name))
            missing << u"%1: %2 = %3"_s.arg(parameter.name, parameter.type, parameter.defaultValue);
    }
    if (missing.isEmpty())
        return source.text();
    // Format the new parameters like the existing ones: each on its own line, or all on one line.
    const qsizetype first = skipWhitespace(source, head.open + 1);
    // For a list that starts on a new line, the gap is the line break and its indentation, which
    // then follows each added comma. In `Home(notes: ...)` the gap is empty, and a space is used.
    const QString gap = source.text().sliced(head.open + 1, first - head.open - 1);
    const QString separator = u',' + (gap.isEmpty() ? u" "_s : gap);
    return QString(source.text())
        .insert(head.end, (head.declared.isEmpty() ? QString() : separator) + missing.join(separator));
}

QString ScreenHead::fixPackage(const ScannedCode& source, const RepairContext& context)
{
    // `app/src/main/kotlin/com/example/notes/screens/HomeScreen.kt` gives
    // `com.example.notes.screens`. A path without a `/kotlin/` folder gives an empty name, and the
    // file stays unchanged.
    const QString package = context.file.path.section(u"/kotlin/"_s, 1).section(u'/', 0, -2).replace(u'/', u'.');
    const QRegularExpressionMatch writtenPackage = pattern(uR"(^package ([\w.]+))"_s).match(source.code());
    if (context.file.role != FileRole::screen || package.isEmpty() || writtenPackage.captured(1) == package)
        return source.text();
    if (!writtenPackage.hasMatch())
        return QString(source.text())
            .insert(std::max(source.code().indexOf(pattern(u"^import "_s)), 0ll), u"package %1\n\n"_s.arg(package));
    // The file's imports from the app have the same wrong package name.
    const auto appOf = [](const QString& screens) { return QString(screens).remove(pattern(uR"(\.screens\z)"_s)); };
    // `\K` keeps the keyword out of the match, so only the name is replaced. If
    // `com.wrong.screens` should be `com.example.notes.screens`, then `import com.wrong.data.Note`
    // becomes `import com.example.notes.data.Note`.
    return source.replaced(pattern(uR"(^package \K%1$|^import \K%2(?=\.))"_s.arg(writtenPackage.captured(1),
                                                                                 appOf(writtenPackage.captured(1)))),
                           [&](const QRegularExpressionMatch& match) {
                               return match.captured() == writtenPackage.captured(1) ? package : appOf(package);
                           });
}
