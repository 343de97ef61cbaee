/*
 * Builds repair passes from patterns and runs them one after another. Each pass gets the scanned
 * result of those accepted before it and returns a whole new text. That text is scanned again, and
 * its bracket balance decides whether it replaces the current code or is dropped.
 */
#include "generators/mobile/repair/RepairPass.h"

#include "base/EnumTable.h"
#include "base/Log.h"

using namespace Qt::StringLiterals;

namespace {
QStringView logTag(Syntax syntax)
{
    constexpr auto tags = enumTable<Syntax, QStringView>({
        {Syntax::dart, u"FlutterValidation"},
        {Syntax::kotlin, u"Kotlin"},
        {Syntax::swift, u"SwiftUISupport"},
        {Syntax::typeScript, u"ReactNative"},
        {Syntax::tsx, u"ReactNative"},
    });
    return tags[int(syntax)];
}

// Reads a single digit, so "$12" is group 1 followed by a 2. "$0" inserts the whole match, a group
// that captured nothing inserts nothing, and a "$" without a digit is copied.
QString withGroups(QStringView replacement, const QRegularExpressionMatch& match)
{
    QString result;
    for (qsizetype at = 0; at < replacement.size(); ++at) {
        if (replacement[at] == u'$' && at + 1 < replacement.size() && replacement[at + 1].isDigit())
            result += match.capturedView(replacement[++at].digitValue());
        else
            result += replacement[at];
    }
    return result;
}

RepairPass replacing(const QString& event, const QString& pattern, ScannedCode::Rewrite rewrite)
{
    // Compiled once, when the pass is built. Unlike in `CodeSearch::pattern`, ^ and $ match only
    // at the ends of the text unless the pattern sets (?m).
    const QRegularExpression expression(pattern, QRegularExpression::UseUnicodePropertiesOption);
    Q_ASSERT_X(expression.isValid(), qPrintable(pattern), qPrintable(expression.errorString()));
    return {event, [=](const ScannedCode& code, const RepairContext&) { return code.replaced(expression, rewrite); }};
}
} // namespace

RepairPass RepairPass::literal(const QString& event, const QString& text, const QString& replacement)
{
    // The replacement goes in as it is, so a "$1" in it isn't expanded.
    return replacing(event, QRegularExpression::escape(text),
                     [=](const QRegularExpressionMatch&) { return replacement; });
}

RepairPass RepairPass::pattern(const QString& event, const QString& pattern, const QString& replacement)
{
    return replacing(event, pattern,
                     [=](const QRegularExpressionMatch& match) { return withGroups(replacement, match); });
}

RepairPass RepairPass::onlyIf(std::function<bool(const ScannedCode&, const RepairContext&)> condition) const
{
    // The lambda holds its own copy of `apply`, so the new pass doesn't depend on this one staying
    // alive. Returning the text as it was counts as no change, so a skipped pass logs nothing.
    return {event, [condition, apply = apply](const ScannedCode& code, const RepairContext& context) {
                return condition(code, context) ? apply(code, context) : code.text();
            }};
}

QString runRepairPasses(const QList<RepairPass>& passes, ScannedCode code, const RepairContext& context)
{
    for (const RepairPass& pass : passes) {
        const QString text = pass.apply(code, context);
        if (text == code.text())
            continue;
        ScannedCode repaired(text, code.syntax());
        // Compares with the balance before this pass, not with zero, so code that was already
        // broken can still be repaired. Going from 1 to 1 or to 0 is accepted; going from 0 to 1
        // is not, and the next pass continues with the old code.
        if (repaired.imbalance() > code.imbalance()) {
            logLine(u"⚠️ [%1] Syntax fixes made imbalance worse (%2 → %3), reverting: %4"_s.arg(
                logTag(code.syntax()), QString::number(code.imbalance()), QString::number(repaired.imbalance()),
                pass.event));
            continue;
        }
        logLine(u"🔧 [%1] %2"_s.arg(logTag(code.syntax()), pass.event));
        code = std::move(repaired);
    }
    return code.text();
}
