/*
 * Connects the packages that Dart code imports with the manifest that has to declare them. Names
 * come from an analyzer's error or from the imports themselves, and those that ship with the SDK
 * are dropped, since they aren't fetched from the registry. The manifest is handled as lines of
 * text, which keeps its comments and layout. Adding a package doesn't check for an existing entry,
 * and YAML doesn't allow duplicate keys, so isListed has to be asked first.
 */
#include "generators/mobile/flutter/DartPackages.h"

#include "base/Log.h"

using namespace Qt::StringLiterals;

namespace {
bool comesWithSdk(const QString& package)
{
    static const QStringList packages =
        u"flutter flutter_driver flutter_gen flutter_localizations flutter_test flutter_web_plugins integration_test sky_engine"_s
            .split(u' ');
    return packages.contains(package);
}
} // namespace

bool DartPackages::isMissingPackage(const QString& error)
{
    // Without `package:` there's no match, so a wrong relative path isn't taken for a missing
    // package.
    static const QRegularExpression missing(uR"(target of uri doesn't exist.*package:(\w*))"_s,
                                            QRegularExpression::CaseInsensitiveOption);
    const QRegularExpressionMatch match = missing.match(error);
    return match.hasMatch() && !comesWithSdk(match.captured(1));
}

QStringList DartPackages::extractExternalPackages(const ScannedCode& source)
{
    static const QRegularExpression import(uR"(\bimport\s+['"]package:([a-z_][a-z0-9_]*)/[^'"]+['"])"_s);
    QStringList packages;
    for (const QRegularExpressionMatch& match : source.matches(import))
        packages << match.captured(1);
    packages.removeDuplicates();
    packages.removeIf(comesWithSdk);
    return packages;
}

bool DartPackages::isListed(const QString& pubspec, const QString& package)
{
    // The colon has to follow the name directly, so `http` isn't found in `  http_parser: any`.
    return pubspec.contains(
        QRegularExpression(uR"(^( +%1:|name: *['"]?%1\b))"_s.arg(package), QRegularExpression::MultilineOption));
}

QString DartPackages::addPackagesToPubspec(const QString& pubspec, const QStringList& packages)
{
    static const QRegularExpression heading(uR"(^dependencies:\s*$)"_s);
    static const QRegularExpression flutterEntry(uR"(^\s+(flutter:\s*|sdk:.*)$)"_s);
    QStringList lines = pubspec.split(u'\n');
    // indexOf gives -1 if there's no heading, which becomes 0 here. Otherwise this is the line
    // below the heading.
    qsizetype place = lines.indexOf(heading) + 1;
    if (place == 0) {
        logLine(u"⚠️ [FlutterValidation] Could not find dependencies: section in pubspec.yaml"_s);
        return pubspec;
    }
    // Inserting directly below the heading could separate `flutter:` from its nested `sdk:
    // flutter`. With the heading at index 5 and these two lines after it, the place is 8.
    while (place < lines.size() && lines[place].contains(flutterEntry))
        ++place;
    for (const QString& package : packages) {
        lines.insert(place, u"  %1: any"_s.arg(package));
        logLine(u"📦 [FlutterValidation] Added package to pubspec.yaml: "_s + package);
    }
    return lines.join(u'\n');
}
