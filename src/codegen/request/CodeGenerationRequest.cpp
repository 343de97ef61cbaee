#include "codegen/request/CodeGenerationRequest.h"

#include "codegen/names/AppIdentifier.h"

void CodeGenerationRequest::generateBundleId()
{
    if (bundleId.isEmpty() && !appName.isEmpty())
        bundleId = AppIdentifier::exampleOrganisation.toString() + u'.' + AppIdentifier::packageName(appName);
}

QString CodeGenerationRequest::bundleOrg() const
{
    const QString organisation = bundleId.split(u'.', Qt::SkipEmptyParts).join(u'.').section(u'.', 0, -2);
    return organisation.isEmpty() ? AppIdentifier::exampleOrganisation.toString() : organisation;
}

bool CodeGenerationRequest::useMaven() const
{
    return (springInitializerConfig ? springInitializerConfig->buildTool : javaBuildTool) == JavaBuildTool::maven;
}

QString CodeGenerationRequest::javaBasePackage() const
{
    return springInitializerConfig ? springInitializerConfig->basePackage : QStringLiteral("com.app");
}
