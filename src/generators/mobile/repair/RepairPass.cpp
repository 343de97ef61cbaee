#include "generators/mobile/repair/RepairPass.h"

#include "base/Log.h"

using namespace Qt::StringLiterals;

namespace {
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

RepairPass replacing(const QString& name, const QString& pattern, ScannedCode::Rewrite rewrite)
{
    const QRegularExpression expression(pattern, QRegularExpression::UseUnicodePropertiesOption);
    Q_ASSERT_X(expression.isValid(), qPrintable(pattern), qPrintable(expression.errorString()));
    return {name, [=](const ScannedCode& code, const RepairContext&) { return code.replaced(expression, rewrite); }};
}
} // namespace

RepairPass RepairPass::literal(const QString& text, const QString& replacement)
{
    return replacing(text, QRegularExpression::escape(text),
                     [=](const QRegularExpressionMatch&) { return replacement; });
}

RepairPass RepairPass::pattern(const QString& pattern, const QString& replacement)
{
    return replacing(pattern, pattern,
                     [=](const QRegularExpressionMatch& match) { return withGroups(replacement, match); });
}

RepairPass RepairPass::onlyIf(std::function<bool(const ScannedCode&, const RepairContext&)> condition) const
{
    return {name, [condition, apply = apply](const ScannedCode& code, const RepairContext& context) {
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
        if (repaired.imbalance() > code.imbalance())
            logLine(
                u"⚠️ [Mobile] Undid the repair \"%1\" in %2: it broke the brackets"_s.arg(pass.name, context.file.path));
        else
            code = std::move(repaired);
    }
    return code.text();
}
