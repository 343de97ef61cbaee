/*
 * Turns free text into names for packages, classes, files and fields, and turns file names back
 * into class names. A candidate is compared with fixed lists of words that Dart or Flutter uses,
 * and with names that the caller has already given out. Classes and fields that clash get a suffix
 * until they're free. Nothing is remembered between calls, so the caller has to pass the names in
 * use each time.
 */
#include "generators/mobile/flutter/DartNames.h"

#include "codegen/names/AppIdentifier.h"
#include "codegen/names/Identifier.h"

#include <algorithm>
#include <QFileInfo>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
// Includes words such as `get` and `late` that Dart would accept as names in some places. Treating
// them as taken saves having to know where a name will be used.
const QStringList& keywords()
{
    static const QStringList words =
        u"abstract as assert async await break case catch class const continue covariant default deferred do dynamic "
        u"else enum export extends extension external factory false final finally for get if implements import in "
        u"interface is late library mixin new null operator part required rethrow return set static super switch this "
        u"throw true try typedef var void while with yield"_s.split(u' ');
    return words;
}

/// Classes of the app's shell and the language, and classes from material.dart whose names an app might want to use. A
/// name that two imports share can't be used.
const QStringList& takenClasses()
{
    static const QStringList names =
        u"AppService MyApp NavigationShell DateTime Duration Function Future Iterable List Map Null Object Set Stream "
        u"String Action Actions Alignment Animation AppBar Axis Badge Banner Border BottomNavigationBar Builder "
        u"BuildContext Canvas Card Center Checkbox Chip Color Colors ColorScheme Column Container Curve Decoration "
        u"Dialog Divider Drawer Easing Element Feedback Flow Focus Form FormField Gradient Hero Icon Icons Image Ink "
        u"Intent Key ListView Listener Locale Material MaterialApp Navigator Notification Offset Overlay Padding Page "
        u"PageView Paint Path Placeholder Radio Radius Rect Route Router Row Scaffold Shader Shadow Simulation Size "
        u"Slider Stack State Step Stepper Switch Tab Table Text TextField Texture Theme ThemeData Threshold TimeOfDay "
        u"Title Tooltip Transform Velocity View Visibility Widget Wrap"_s.split(u' ');
    return names;
}

} // namespace

QString DartNames::packageName(const QString& appName)
{
    // An app can't have the name of a package that it depends on.
    static const QStringList packages =
        u"analyzer args characters clock collection convert crypto cupertino_icons fake_async flutter "
        u"flutter_lints flutter_localizations flutter_test html http intl io isolate kernel lints logging matcher meta "
        u"mime path plugin "
        u"pool sky_engine test vector_math watcher yaml"_s.split(u' ');
    return AppIdentifier::packageName(appName, keywords() + packages);
}

QString DartNames::fileName(const QString& className)
{
    // A capital gets an underscore before it unless it's the first character or already follows
    // one. Each capital counts as a word, so HTTPLog becomes h_t_t_p_log.dart.
    static const QRegularExpression wordStart(u"(?<=[^_])(?=[A-Z])"_s);
    return QString(className).replace(wordStart, u"_"_s).toLower() + u".dart"_s;
}

QString DartNames::extractClassName(const QString& path)
{
    QString name;
    // Skipping empty parts matters, because first(1) and sliced(1) need at least one character. A
    // name like `_order__item.dart` still gives OrderItem.
    for (const QString& word : QFileInfo(path).completeBaseName().split(u'_', Qt::SkipEmptyParts))
        name += word.first(1).toUpper() + word.sliced(1).toLower();
    return name;
}

QString DartNames::className(const QString& name, const QString& suffix, const QStringList& otherClasses)
{
    // Files and members are named after classes, so class names have to differ in more than letter case and
    // underscores.
    const auto letters = [](QString any) { return any.remove(u'_').toLower(); };
    QString result = Identifier::typeFrom(Identifier::toAscii(name));
    // Both checks run again after each suffix: Card with the suffix Model becomes CardModel, and
    // CardModelModel if that's in use too. The fixed list is compared exactly, but other classes
    // without case and underscores, so Order_Item clashes with OrderItem. The suffix needs at
    // least one character other than an underscore, or a clash with another class would never end.
    while (takenClasses().contains(result) || std::ranges::count(otherClasses, letters(result), letters) > 0)
        result += suffix;
    return result;
}

QString DartNames::fieldName(const QString& name, const QStringList& takenNames)
{
    // Besides members, these are types that a model's code mentions. A field called `String` would
    // hide the type of that name inside its class.
    static const QStringList members = u"bool copyWith double fromJson hashCode id int noSuchMethod num override "
                                       u"runtimeType toJson toString DateTime List "
                                       u"Map Object String"_s.split(u' ');
    QString result = Identifier::toAscii(name);
    // The comparison is exact, so `note` and `Note` can both exist. `class` becomes `classValue`,
    // or `classValueValue` if the first is taken.
    while (keywords().contains(result) || members.contains(result) || takenNames.contains(result))
        result += u"Value"_s;
    return result;
}
