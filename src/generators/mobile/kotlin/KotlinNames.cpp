/*
 * Turns names from the design into ones that Kotlin accepts for types, fields, projects and
 * packages. `naming` bundles the functions for types and fields for the shared mobile code, while
 * the other two are called directly. A type or field name that is reserved or taken gets an
 * ending, repeatedly until it's free.
 */
#include "generators/mobile/kotlin/KotlinNames.h"

#include "codegen/names/AppIdentifier.h"
#include "codegen/names/Identifier.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
const QStringList& keywords()
{
    static const QStringList words =
        u"as break class continue do else false for fun if in interface is null object "
        u"package return super this throw true try typealias typeof val var when while"_s.split(u' ');
    return words;
}

QString typeName(const QString& name, const QString& suffix, const QStringList& takenNames)
{
    // Types of the language and the app's shell, and those that the templates import.
    static const QStringList known =
        u"Any Array Boolean Class Context Double Float Int List Long Map Nothing Regex Set String Unit UUID LocalDate "
        u"LocalDateTime AppNavigation "
        u"AppService MainActivity Alignment Arrangement Badge Box Bundle Button Card Checkbox Column Composable "
        u"Divider Icon Icons Label LaunchedEffect LazyColumn MaterialTheme Modifier NavHost NavigationBar "
        u"NavigationBarItem Row Scaffold Shapes Slider Spacer State Surface Switch Tab Text TextField Typography"_s
            .split(u' ');
    QString result = Identifier::typeFrom(Identifier::withoutMarks(name));
    // Ignores case for taken names, so `Task` and `TASK` can't stand side by side. `suffix` must
    // not be empty, or a name in use would keep the loop going forever.
    while (known.contains(result) || takenNames.contains(result, Qt::CaseInsensitive))
        result += suffix;
    return result;
}

QString fieldName(const QString& name, const QStringList& takenNames)
{
    QString result = Identifier::withoutMarks(name);
    while (keywords().contains(result) || takenNames.contains(result))
        result += u"Value"_s;
    return result;
}
} // namespace

// Visible to other files only because the header declares it `extern`. Constants are otherwise
// local to their file.
const MobileNaming KotlinNames::naming = {typeName, fieldName};

QString KotlinNames::sanitizeAppName(const QString& appName)
{
    static const QRegularExpression invalidCharacters(u"[^a-z0-9]"_s);
    // Lowercase comes first, because the pattern would remove capital letters.
    return AppIdentifier::usable(AppIdentifier::ascii(appName).toLower().remove(invalidCharacters), keywords());
}

QString KotlinNames::packageName(const QString& bundleId)
{
    static const QRegularExpression leadingGaps(u"^_+"_s);
    QStringList parts;
    // Hyphens become underscores before the leading ones are removed: `-shop` turns into `_shop`
    // and then into `shop`.
    for (QString part : bundleId.split(u'.'))
        parts << AppIdentifier::usable(part.replace(u'-', u'_').remove(leadingGaps), keywords());
    // Android requires at least two parts.
    if (parts.size() == 1)
        parts.prepend(AppIdentifier::exampleOrganization.toString());
    return parts.join(u'.');
}
