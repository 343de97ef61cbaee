/*
 * Holds one row of names and regular expressions for each mobile framework and hands out
 * references to them. The lookup uses the enum's value as an index, so the order of the rows
 * matters.
 */
#include "generators/mobile/MobileTraits.h"

#include "base/EnumTable.h"

namespace {
// The values are positional, so a new member of the struct needs its value at the same place in
// each row. Of the two groups in Kotlin's handler pattern, one match fills only one: `fun save(`
// the first, `val save = {` the second.
constexpr MobileTraits rows[] = {
    {MobileFramework::flutter, u"flutter", Syntax::dart, u"Flutter", u"widgets",
     u"ListView, Card, FloatingActionButton", u"Screen", u"lib/models/", u"lib/services/",
     u"ServiceName.methodName(input)", true, uR"(^  \w[\w<>?, ]* (_\w+)(?: = |;))", uR"(^  \w[\w<>?]* (_\w+)\()",
     uR"((@override\s+)?\bWidget\s+build\(BuildContext \w+\)\s*(\{|=>))"},
    {MobileFramework::kotlin, u"kotlin", Syntax::kotlin, u"Kotlin/Jetpack Compose", u"composables",
     u"LazyColumn, Card, FloatingActionButton", u"Screen", u"app/src/main/kotlin/.../models/",
     u"app/src/main/kotlin/.../", u"AppService.methodName(input)", false, uR"(\bva[lr] (\w+)\b.* (?:by|=) remember)",
     uR"(^ +(?:fun (\w+)\(|val (\w+)(?::.*)? = \{))"},
    {MobileFramework::reactNative, u"react-native", Syntax::tsx, u"React Native", u"components",
     u"FlatList, Text, TouchableOpacity", u"Screen", u"src/types/", u"src/services/", u"AppService.methodName(input)",
     false, uR"(\bconst \[(\w+), (\w+)\] = useState)", uR"(^  const (\w+) = (?:\(|useCallback\())"},
    {MobileFramework::swiftUI, u"swiftui", Syntax::swift, u"SwiftUI", u"views", u"List, Text, Button", u"View",
     u"AppName/Models/", u"AppName/Services/", u"ServiceName.shared.methodName(input)", true,
     uR"(@State (?:private )?var (\w+))", uR"(\bfunc (\w+)\()", uR"(\bvar\s+body:\s*some\s+View\s*\{)"},
};
// Without this check, a swapped row would silently give one framework the patterns of another.
static_assert(isInEnumOrder(rows, &MobileTraits::framework));
} // namespace

const MobileTraits& MobileTraits::of(MobileFramework framework)
{
    return rows[int(framework)];
}
