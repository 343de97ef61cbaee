/*
 * Creates the texts of the Gradle project around the app's sources, without running any tool.
 * `files` picks a matching set of versions, gathers the values for the templates, and returns the
 * texts by path; writing them is up to the caller. `sourceFolder` decides where a package's
 * sources belong, both for the theme here and for the files that `KotlinStack` plans.
 */
#include "generators/mobile/kotlin/KotlinProject.h"

#include "generators/mobile/kotlin/KotlinNames.h"
#include "generators/mobile/MobileValues.h"

#include <QDir>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// Escapes the text, because Java reads such files as Latin-1.
QString escapedProperty(const QString& text)
{
    QString escaped;
    for (const QChar character : text) {
        if (character < u' ' || character > u'~' || character == u'\\')
            escaped += u"\\u%1"_s.arg(uint(character.unicode()), 4, 16, QChar(u'0'));
        else
            escaped += character;
    }
    return escaped;
}
} // namespace

KotlinProject::Versions KotlinProject::getCompatibleVersions(const QString& gradleVersion)
{
    // The wrapper fetches its own version. Older ones don't run on the Java that comes with Android Studio.
    static const QRegularExpression release(uR"(\A(9\.\d+|8\.([7-9]|\d\d))(\.\d+)?\z)"_s);
    // 8.10.2 and 9.0 are kept, but 8.6, a text like `8.9-rc-1` and an empty one all give 8.7.
    const QString gradle = gradleVersion.contains(release) ? gradleVersion : u"8.7"_s;
    return gradle.startsWith(u'9') ? Versions{gradle, u"8.7.2"_s, u"2.0.21"_s, {}}
                                   : Versions{gradle, u"8.5.2"_s, u"1.9.24"_s, u"1.5.14"_s};
}

QString KotlinProject::sourceFolder(const QString& package)
{
    return u"app/src/main/kotlin/"_s + QString(package).replace(u'.', u'/');
}

QMap<QString, QString> KotlinProject::files(const QString& appName, const QString& package, const AndroidTools& tools)
{
    const Versions versions = getCompatibleVersions(tools.gradleVersion);
    const QJsonObject values = {
        {u"appName"_s, appName},
        {u"projectName"_s, KotlinNames::sanitizeAppName(appName)},
        {u"package"_s, package},
        {u"gradleVersion"_s, versions.gradle},
        {u"agp"_s, versions.agp},
        {u"kotlin"_s, versions.kotlin},
        {u"composeCompiler"_s, versions.composeCompiler},
        {u"needsComposePlugin"_s, versions.composeCompiler.isEmpty()},
        {u"sdk"_s, escapedProperty(tools.sdk.isEmpty() ? QDir::home().filePath(u"Android/Sdk"_s) : tools.sdk)}};
    QMap<QString, QString> texts = MobileValues::fillFolder(MobileFramework::kotlin, u"project"_s, values);
    // Filled separately, because its path depends on the package.
    texts[sourceFolder(package) + u"/ui/theme/Theme.kt"_s] =
        MobileValues::fill(MobileFramework::kotlin, u"Theme.kt"_s, values);
    return texts;
}
