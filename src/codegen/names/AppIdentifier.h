#pragma once

#include <QStringList>

/// Names for projects, packages and bundles that are called after an app, as build tools take them.
namespace AppIdentifier {
/// Stands in where the user names no organisation.
constexpr QStringView exampleOrganisation = u"com.example";

/// Accents are folded, and all else outside ASCII is dropped: "Café" is Cafe.
QString ascii(const QString& appName);

/// The name in Latin letters, where `ascii` would drop those of other scripts: "日記 Pro" is ri ji Pro. Two apps would
/// get one identifier otherwise, and the second would take the place of the first.
QString inLatin(const QString& appName);

/// With "app" before a leading digit, behind a keyword in any letter case, and in place of nothing. Java's keywords
/// always count: every Android project has a package named after the app.
QString usable(const QString& identifier, const QStringList& keywords = {}, const QString& app = QStringLiteral("app"));

/// "My Cool-App 2" is my_cool_app_2.
QString packageName(const QString& appName, const QStringList& keywords = {});

/// "Café Corner" is cafe-corner.
QString npmName(const QString& appName);

/// Whether Android or iOS would take it.
bool isBundleId(const QString& text);
} // namespace AppIdentifier
