#include "generators/mobile/kotlin/repair/KotlinImports.h"

#include "generators/mobile/repair/CodeSearch.h"

using namespace Qt::StringLiterals;
using namespace CodeSearch;

namespace {
constexpr struct
{
    QStringView package;
    QStringView use;       ///< its first group is the name to import
    QStringView name = {}; ///< that is imported in its place
} rules[] = {
    {u"androidx.compose.runtime", uR"(@(Composable)\b)"},
    {u"androidx.compose.runtime", uR"((remember|mutableStateOf|LaunchedEffect)\s*[({<])"},
    {u"androidx.compose.runtime", uR"(by remember\b)", u"getValue"},
    {u"androidx.compose.runtime", uR"(var \w+.* by remember\b)", u"setValue"},
    {u"androidx.compose.foundation.layout", uR"((Column|Row|Spacer) ?[({])", u"*"},
    {u"androidx.compose.foundation.layout", uR"(Modifier\.(padding|width|height|fillMaxWidth)\()", u"*"},
    {u"androidx.compose.material3",
     uR"(((?:Text|Outlined|Icon)?Button|(?:Outlined)?TextField|Text|Card|Checkbox) ?[({])", u"*"},
    {u"androidx.compose.material3", uR"((CardDefaults|MaterialTheme|ExperimentalMaterial3Api)[.:])", u"*"},
    {u"androidx.compose.ui", uR"((Modifier|Alignment)\.)"},
    {u"androidx.compose.ui.unit", uR"(\d[\d.]*\.(dp)\b)"},
    {u"androidx.compose.foundation.lazy", uR"((LazyColumn|LazyRow) ?[({])"},
    {u"androidx.compose.foundation.lazy", uR"((items)\((?!\d|count\b|[\w.]+\.size\b))"},
    {u"androidx.compose.foundation.text", uR"((KeyboardOptions)\b)"},
    {u"androidx.compose.ui.text.input", uR"((KeyboardType)\.)"},
    {u"androidx.compose.material.icons", uR"((Icons)\.)"},
    {u"androidx.compose.material.icons.filled", uR"(Icons\.(?:Filled|Default)\.(\w+))", u"*"},
    {u"java.time", uR"((LocalDate)\b)"},
};
} // namespace

QString fixMissingImports(const ScannedCode& source, const RepairContext&)
{
    const QStringList imports = captures(source, uR"(^import ([\w.*]+))"_s);
    const QStringList known = captures(source, uR"(^import .*\b(\w+);?[ \t]*$)"_s) +
                              captures(source, uR"(\b(?:fun|class|object|interface|typealias) (\w+))"_s);
    QStringList lines;
    for (const auto& [package, use, fixedName] : rules) {
        if (imports.contains(u"%1.*"_s.arg(package)))
            continue;
        for (const QString& used : captures(source, uR"((?<![\w.])%1)"_s.arg(use))) {
            const QString name = fixedName.isEmpty() ? used : fixedName.toString();
            if (!known.contains(used) && !known.contains(name))
                lines << u"import %1.%2\n"_s.arg(package, name);
        }
    }
    if (lines.isEmpty())
        return source.text();
    lines.removeDuplicates();
    QString text = source.text();
    const QRegularExpressionMatch package = pattern(uR"(^package .*\n)"_s).match(source.code());
    return package.hasMatch() ? text.insert(package.capturedEnd(), u'\n' + lines.join(QString()))
                              : text.prepend(lines.join(QString()) + u'\n');
}
