#pragma once

#include <QStringList>

/// Turns the name of an app into names for projects, packages, and bundles that build tools accept.
namespace AppIdentifier {
/// Used if the user doesn't name an organization.
constexpr QStringView exampleOrganization = u"com.example";

/// Folds accents and drops everything else outside ASCII: "Café" becomes Cafe.
QString ascii(const QString& appName);

/// Writes names from other alphabets in Latin letters: "日記 Pro" becomes ri ji Pro. `ascii` would drop them, so two
/// apps could get the same identifier, and the second would replace the first.
QString toLatin(const QString& appName);

/// Adds the affix before a leading digit and after a keyword in any letter case. An empty identifier becomes the affix.
/// Java's keywords are always included, because every Android project has a package named after the app.
QString usable(const QString& identifier, const QStringList& keywords = {},
               const QString& affix = QStringLiteral("app"));

/// "My Cool-App 2" becomes my_cool_app_2.
QString packageName(const QString& appName, const QStringList& keywords = {});

/// "Café Corner" becomes cafe-corner.
QString npmName(const QString& appName);

/// Whether Android and iOS would accept the text as a bundle ID.
bool isBundleId(const QString& text);
} // namespace AppIdentifier
