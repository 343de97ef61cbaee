/*
 * Changes a Swift file's text according to the compiler's messages. For each message, a fix that
 * needs names from the message runs first, then the passes from a fixed table whose expression
 * matches. Each pass gets the text that the previous one left, so the order of messages and table
 * rows affects the result.
 */
#include "generators/mobile/swiftui/repair/SwiftErrorFixes.h"

#include "generators/mobile/repair/CodeSearch.h"
#include "generators/mobile/repair/Edits.h"
#include "generators/mobile/swiftui/repair/SwiftViews.h"

using namespace Qt::StringLiterals;
using namespace CodeSearch;

namespace {
/// private var items = 1 → private static var items = 1
/// A member with an attribute, such as `@State`, can't be static.
QString fixInstanceMemberInStaticContext(const ScannedCode& source, const QString& member, const QString& type)
{
    // Without a static method in the file, the text stays as it is.
    if (!source.contains(pattern(uR"(\bstatic\s+func\b)"_s)))
        return source.text();
    Edits edits;
    // `\K` puts the insertion point after the access modifier. A line that already has `static`
    // before the keyword doesn't match, so a repeated error doesn't add the word twice.
    for (const QRegularExpressionMatch& match : source.matches(
             pattern(uR"(^[ \t]*(?:(?:file)?private(?:\(set\))? )?\K(?:let|var|func) %1\b)"_s.arg(member)))) {
        // The nearest enclosing block must belong to the type from the message. This leaves out
        // members of other types with the same name, and local variables, whose block belongs to a
        // function.
        if (headOf(source, source.enclosing(match.capturedStart()))
                .contains(pattern(uR"(\b(struct|class|enum|extension) %1\b)"_s.arg(type))))
            edits.insert(match.capturedStart(), u"static "_s);
    }
    return edits.appliedTo(source.text());
}

/// Each pass comes with a pattern for the error messages that it's for.
const QList<std::pair<QString, RepairPass>>& rules()
{
    // The row for a title with a display mode must stay before the plain `navigationBarTitle` row.
    // Otherwise, `.navigationBarTitle(t, displayMode: .inline)` would become `.navigationTitle(t,
    // displayMode: .inline)`, which the display mode pattern no longer finds.
    static const QList<std::pair<QString, RepairPass>> rows = {
        {u"(?i)navigationview|deprecated"_s,
         RepairPass::pattern(u"Fixed NavigationView -> NavigationStack"_s, uR"(\bNavigationView\s*\{)"_s,
                             u"NavigationStack {"_s)},
        {u"(?i)foregroundcolor|deprecated"_s, RepairPass::literal(u"Fixed .foregroundColor -> .foregroundStyle"_s,
                                                                  u".foregroundColor("_s, u".foregroundStyle("_s)},
        // mode.wrappedValue.dismiss() → dismiss()
        {u"(?i)presentationmode"_s,
         {u"Fixed presentationMode -> dismiss environment"_s, SwiftViews::fixPresentationMode}},
        // navigationBarTitle(t, displayMode: .inline) → navigationTitle(t).navigationBarTitleDisplayMode(.inline)
        {u"navigationBarTitle"_s,
         RepairPass::pattern(u"Applied deprecation fix: navigationBarTitle with a display mode"_s,
                             uR"(\.navigationBarTitle\((.*), displayMode: (\.\w+)\))"_s,
                             u".navigationTitle($1).navigationBarTitleDisplayMode($2)"_s)},
        {u"navigationBarTitle"_s,
         RepairPass::literal(u"Applied deprecation fix: .navigationBarTitle → .navigationTitle"_s,
                             u".navigationBarTitle("_s, u".navigationTitle("_s)},
        {u"background"_s, RepairPass::literal(u"Applied deprecation fix: .background(Color. → .background(."_s,
                                              u".background(Color."_s, u".background(."_s)},
    };
    return rows;
}
} // namespace

std::optional<QString> SwiftErrorFixes::applyDeterministicFix(const QString& text, const QStringList& errors,
                                                              const RepairContext& context)
{
    QString fixed = text;
    for (const QString& error : errors) {
        // The path before the message may contain any word.
        const QString message = error.section(u"error: "_s, -1);
        // From `instance member 'items' cannot be used on type 'Store'`, this takes `items` and
        // `Store`.
        const QRegularExpressionMatch member =
            pattern(uR"(instance member '(\w+)' cannot be used on type '(\w+)')"_s).match(message);
        if (member.hasMatch()) {
            // Captures `member` by reference, which works because the pass runs before this round
            // of the loop ends.
            const auto makeStatic = [&](const ScannedCode& source, const RepairContext&) {
                return fixInstanceMemberInStaticContext(source, member.captured(1), member.captured(2));
            };
            fixed = runRepairPasses({{u"Fixed instance members to static for static method access"_s, makeStatic}},
                                    {fixed, Syntax::swift}, context);
        }
        // There's no early exit, so one message can start several passes. One that contains
        // "deprecated" starts at least the first two.
        for (const auto& [expression, pass] : rules()) {
            if (message.contains(pattern(expression)))
                fixed = runRepairPasses({pass}, {fixed, Syntax::swift}, context);
        }
    }
    // A message can match a rule whose pass finds nothing to change, so comparing the texts
    // decides whether something was fixed.
    return fixed == text ? std::nullopt : std::optional(fixed);
}
