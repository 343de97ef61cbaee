/*
 * Derives what a request leaves open about an app's identity and a Java project's build. A bundle
 * ID that is already set wins over one found in the output folder, which wins over one made from
 * the app's name. An imported Spring project's settings take precedence over the request's own.
 */
#include "codegen/request/CodeGenerationRequest.h"

#include "base/Files.h"
#include "codegen/names/AppIdentifier.h"

#include <QDir>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// The bundle ID of the app in this folder. Empty if there's none.
QString bundleIdIn(const QDir& project)
{
    // The value must be in quotes: `applicationId = "org.acme.shop"` gives "org.acme.shop".
    static const QRegularExpression identifier(
        uR"(\b(?:applicationId|PRODUCT_BUNDLE_IDENTIFIER)\b[\s=]*["']([\w.-]+)["'])"_s);
    QStringList paths{u"app/build.gradle.kts"_s};
    for (const QString& folder : project.entryList({u"*.xcodeproj"_s}, QDir::Dirs))
        paths << folder + u"/project.pbxproj"_s;
    for (const QString& path : paths) {
        // A missing file counts as empty text, so the search goes on with the next path.
        const QString text = QString::fromUtf8(readFileIfPresent(project.filePath(path)).value_or(QByteArray()));
        if (const QRegularExpressionMatch found = identifier.match(text); found.hasMatch())
            return found.captured(1);
    }
    return {};
}
} // namespace

void CodeGenerationRequest::generateBundleId()
{
    if (bundleId.isEmpty() && !outputPath.isEmpty())
        bundleId = bundleIdIn(QDir(outputPath));
    if (bundleId.isEmpty() && !appName.isEmpty())
        bundleId = AppIdentifier::exampleOrganization.toString() + u'.' + AppIdentifier::packageName(appName);
}

QString CodeGenerationRequest::bundleOrg() const
{
    // "org.acme.shop" gives "org.acme", while "shop" leaves nothing and leads to the example
    // organization. Empty parts go first, so a trailing dot doesn't count as a part.
    const QString organization = bundleId.split(u'.', Qt::SkipEmptyParts).join(u'.').section(u'.', 0, -2);
    return organization.isEmpty() ? AppIdentifier::exampleOrganization.toString() : organization;
}

bool CodeGenerationRequest::useMaven() const
{
    return (springInitializerConfig ? springInitializerConfig->buildTool : javaBuildTool) == JavaBuildTool::maven;
}

QString CodeGenerationRequest::javaBasePackage() const
{
    return springInitializerConfig ? springInitializerConfig->basePackage : QStringLiteral("com.app");
}
