/*
 * Finds what an Android build needs on this computer: the version of Gradle, a JDK and the Android
 * SDK. `find` asks Gradle for its version and then searches two lists of folders, where the first
 * one with the expected content wins. A missing tool isn't an error here but leaves its field
 * empty, so callers have to check for that. Both searches log their result.
 */
#include "generators/mobile/kotlin/AndroidTools.h"

#include "base/Log.h"
#include "generators/mobile/ToolVersion.h"

#include <QDir>

using namespace Qt::StringLiterals;

namespace {
/// The matching subfolders, in reverse order of their names.
QStringList foldersIn(const QString& folder, const QString& filter, const QString& suffix = {})
{
    // The names are ordered as text, so `java-21` comes before `java-17`. A missing folder yields
    // an empty list.
    QStringList found;
    for (const QString& name : QDir(folder).entryList({filter}, QDir::Dirs | QDir::NoDotAndDotDot, QDir::Name))
        found.prepend(folder + u'/' + name + suffix);
    return found;
}
} // namespace

Task<AndroidTools> AndroidTools::find(QString root, std::stop_token stop)
{
    // Gradle prints other lines before its version, so `(?m)` lets `^` match at the start of each
    // line.
    const QString gradle =
        co_await toolVersion({u"gradle"_s, u"--version"_s}, uR"((?m)^Gradle (\d+\.\d+(?:\.\d+)?))"_s, stop);
    co_return AndroidTools{gradle, findJavaHome(root), findAndroidSdk(root)};
}

QString AndroidTools::findJavaHome(const QString& root)
{
    const QString studio = root + u"/Applications/Android Studio.app/Contents/%1/Contents/Home"_s;
    // Homebrew installs below /opt/homebrew on Apple silicon and below /usr/local on Intel Macs.
    const auto homebrew = [&](const QString& version) {
        const QString path = u"/opt/openjdk%1/libexec/openjdk.jdk/Contents/Home"_s.arg(version);
        return QStringList{root + u"/opt/homebrew"_s + path, root + u"/usr/local"_s + path};
    };
    // The order is the preference. Folders named `*-17*` come up twice, before JAVA_HOME and again
    // in the last entry, which does no harm because the first match ends the search.
    const std::pair<QStringView, QStringList> places[] = {
        {u"Android Studio JDK",
         {studio.arg(u"jbr"), studio.arg(u"jre"), root + u"/opt/android-studio/jbr"_s,
          root + u"/usr/local/android-studio/jbr"_s}},
        {u"Homebrew JDK@21", homebrew(u"@21"_s)},
        {u"Homebrew JDK@17", homebrew(u"@17"_s)},
        {u"Homebrew JDK", homebrew({})},
        {u"system JDK", foldersIn(root + u"/Library/Java/JavaVirtualMachines"_s, u"*"_s, u"/Contents/Home"_s)},
        // All versions of Gradle that we write projects for run on 17. Among other JDKs, the user's choice comes first.
        {u"system JDK", foldersIn(root + u"/usr/lib/jvm"_s, u"*-17*"_s)},
        {u"JAVA_HOME", {qEnvironmentVariable("JAVA_HOME")}},
        {u"system JDK", foldersIn(root + u"/usr/lib/jvm"_s, u"*"_s)},
    };
    for (const auto& [kind, homes] : places) {
        for (const QString& home : homes) {
            // A runtime without a compiler isn't enough.
            if (!home.isEmpty() && QDir(home).exists(u"bin/javac"_s)) {
                logLine(u"✓ [Kotlin] Using %1: %2"_s.arg(kind, home));
                return home;
            }
        }
    }
    logLine(u"⚠️ [Kotlin] No suitable JDK found"_s);
    return {};
}

QString AndroidTools::findAndroidSdk(const QString& root)
{
    const QStringList places = {qEnvironmentVariable("ANDROID_HOME"),
                                qEnvironmentVariable("ANDROID_SDK_ROOT"),
                                QDir::home().filePath(u"Library/Android/sdk"_s),
                                QDir::home().filePath(u"Android/Sdk"_s),
                                root + u"/Users/Shared/Android/sdk"_s,
                                root + u"/opt/android-sdk"_s,
                                root + u"/usr/lib/android-sdk"_s};
    for (const QString& sdk : places) {
        // An unset variable gives an empty text, which `QDir` would take for the current folder.
        if (!sdk.isEmpty() && QDir(sdk).exists(u"platform-tools"_s)) {
            logLine(u"✓ [Quorin] Found Android SDK at: "_s + sdk);
            return sdk;
        }
    }
    logLine(u"⚠️ [Quorin] No Android SDK found"_s);
    return {};
}

Task<QString> AndroidTools::getKotlinVersion(std::stop_token stop)
{
    return toolVersion({u"kotlin"_s, u"-version"_s}, uR"((\d+\.\d+\.\d+))"_s, stop);
}
