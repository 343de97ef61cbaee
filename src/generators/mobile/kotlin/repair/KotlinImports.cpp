/*
 * Finds names that Kotlin code uses without an import and adds the imports at the top of the file.
 * Each rule pairs a package with a pattern, and fixMissingImports() runs the patterns over the
 * source, leaving out names that the file already imports or declares. A name that no pattern
 * matches gets no import, so supporting another one takes a new rule. The search goes by text and
 * not by types, which is why many patterns also ask for a bracket or dot next to the name.
 */
#include "generators/mobile/kotlin/repair/KotlinImports.h"

#include "generators/mobile/repair/CodeSearch.h"

using namespace Qt::StringLiterals;
using namespace CodeSearch;

namespace {
// The rules don't affect each other, so a file with both a list and a grid can get both imports of
// `items`. `remember` has to be followed by a bracket, which leaves `rememberSaveable {` to the
// rule for its own package.
constexpr struct
{
    QStringView package;
    QStringView use;       ///< its first group is the name to import
    // Set where the code doesn't spell out the name, as with the getValue behind a `by`, or where
    // `*` imports the whole package.
    QStringView name = {}; ///< imported instead of the matched name
} rules[] = {
    {u"androidx.compose.runtime", uR"(@(Composable)\b)"},
    {u"androidx.compose.runtime",
     uR"((remember|rememberCoroutineScope|mutable\w*State\w*Of|derivedStateOf|LaunchedEffect|DisposableEffect)\s*[({<])"},
    {u"androidx.compose.runtime", uR"(\.(collectAsState)\()"},
    {u"androidx.compose.runtime", uR"(by (?:remember|mutable|derived|produce|.*AsState)\w*\b)", u"getValue"},
    {u"androidx.compose.runtime", uR"(var \w+.* by (?:remember|mutable)\w*\b)", u"setValue"},
    {u"androidx.compose.runtime.saveable", uR"((rememberSaveable)\b)"},
    {u"androidx.compose.foundation.layout", uR"((Column|Row|Box|Spacer) ?[({])", u"*"},
    {u"androidx.compose.foundation.layout", uR"((Arrangement|PaddingValues)\b)", u"*"},
    {u"androidx.compose.foundation.layout", uR"(\.(padding|size|width|height|fillMax\w+)\()", u"*"},
    {u"androidx.compose.foundation.lazy", uR"((LazyColumn|LazyRow) ?[({])"},
    // Each kind of list has its own `items`. Called with a number, `items` is a member and needs no import.
    {u"androidx.compose.foundation.lazy",
     uR"(Lazy(?:Column|Row|ListScope)\b[\s\S]*?(?<![\w.])(items)\((?!\d|count\b|[\w.]+\.size\b))"},
    {u"androidx.compose.foundation.lazy.grid",
     uR"(Lazy(?:Vertical|Horizontal)Grid\b[\s\S]*?(?<![\w.])(items)\((?!\d|count\b|[\w.]+\.size\b))"},
    {u"androidx.compose.foundation.lazy.grid", uR"((LazyVerticalGrid|LazyHorizontalGrid|GridCells)\b)"},
    {u"androidx.compose.foundation.lazy", uR"((itemsIndexed)\()"},
    {u"androidx.compose.foundation", uR"(\.(clickable|background|border|verticalScroll|horizontalScroll)\s*[({])"},
    {u"androidx.compose.foundation", uR"((rememberScrollState|BorderStroke|ExperimentalFoundationApi)\b)"},
    {u"androidx.compose.foundation.shape", uR"((RoundedCornerShape|CircleShape)\b)"},
    {u"androidx.compose.foundation.text", uR"((KeyboardOptions)\b)"},
    {u"androidx.compose.material3",
     uR"((\w*Button|\w*TextField|\w*Card|\w*Chip|\w*AppBar|Text|Icon|Checkbox|Switch|Slider|Scaffold|ListItem) ?[({])",
     u"*"},
    {u"androidx.compose.material3", uR"((CardDefaults|MaterialTheme|ExperimentalMaterial3Api)[.:])", u"*"},
    {u"androidx.compose.material.icons", uR"((Icons)\.)"},
    {u"androidx.compose.material.icons.filled", uR"(Icons\.(?:Filled|Default)\.(\w+))", u"*"},
    {u"androidx.compose.material.icons.outlined", uR"(Icons\.Outlined\.(\w+))", u"*"},
    {u"androidx.compose.material.icons.automirrored.filled", uR"(Icons\.AutoMirrored\.(?:Filled|Default)\.(\w+))",
     u"*"},
    {u"androidx.compose.ui", uR"((Modifier|Alignment)\b)"},
    {u"androidx.compose.ui.draw", uR"(\.(clip)\()"},
    {u"androidx.compose.ui.graphics", uR"((Color)\b)"},
    {u"androidx.compose.ui.text.font", uR"((FontWeight|FontStyle)\.)"},
    {u"androidx.compose.ui.text.input", uR"((KeyboardType|ImeAction)\.)"},
    {u"androidx.compose.ui.text.style", uR"((TextAlign|TextDecoration|TextOverflow)\.)"},
    {u"androidx.compose.ui.unit", uR"(\d[\d.]*\.(dp|sp)\b)"},
    {u"java.text", uR"((NumberFormat)\b)"},
    {u"java.time", uR"((LocalDate|LocalDateTime|LocalTime|Instant|ZoneId|ZoneOffset)\b)"},
    {u"java.time.format", uR"((DateTimeFormatter)\b)"},
    {u"kotlin.math", uR"(\.(roundToInt)\()"},
    {u"kotlinx.coroutines", uR"((delay)\()"},
    {u"kotlinx.coroutines", uR"(\.(launch) ?\{)"},
};
} // namespace

QString fixMissingImports(const ScannedCode& source, const RepairContext&)
{
    const QStringList imports = captures(source, uR"(^import ([\w.*]+))"_s);
    // An import counts by its last word, so `import a.b.Text as Label` makes `Label` known, but
    // not `Text`. A wildcard import adds no name here. Declarations count too, so that a call of
    // the app's own `Card` doesn't ask for Material's.
    const QStringList knownNames = captures(source, uR"(^import .*\b(\w+);?[ \t]*$)"_s) +
                                   captures(source, uR"(\b(?:fun|class|object|interface|typealias) (\w+))"_s);
    QStringList lines;
    for (const auto& [package, use, fixedName] : rules) {
        // Only a wildcard for exactly this package counts, because in Kotlin it doesn't include
        // the packages below.
        if (imports.contains(u"%1.*"_s.arg(package)))
            continue;
        // A pattern that begins with a dot expects a receiver, as in `Modifier.padding(`. The
        // others must not follow a dot or a word character, or `MyText(` would count as `Text`.
        const QString start = use.startsWith(uR"(\.)") ? QString() : uR"((?<![\w.]))"_s;
        for (const QString& used : captures(source, start + use.toString())) {
            const QString name = fixedName.isEmpty() ? used : fixedName.toString();
            // The two names differ if the rule sets one. An imported `Text` then keeps its call
            // from asking for the wildcard, and an imported `getValue` is enough for a `by
            // remember`.
            if (!knownNames.contains(used) && !knownNames.contains(name))
                lines << u"import %1.%2\n"_s.arg(package, name);
        }
    }
    if (lines.isEmpty())
        return source.text();
    // Different uses can lead to the same line: `Text` and `Button` both ask for
    // `androidx.compose.material3.*`.
    lines.removeDuplicates();
    QString text = source.text();
    // The position is found in code() but used in text(), so both need the same offsets. Kotlin
    // requires the package line to come before the imports. Without one, they go to the very top.
    const QRegularExpressionMatch package = pattern(uR"(^package .*\n)"_s).match(source.code());
    return package.hasMatch() ? text.insert(package.capturedEnd(), u'\n' + lines.join(QString()))
                              : text.prepend(lines.join(QString()) + u'\n');
}
