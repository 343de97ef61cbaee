/*
 * Lists what is about to be generated for an app, with the lines that suit its type.
 */
#include "wizard/pages/Step6GenerateView.h"

QStringList Step6GenerateView::summary(const CodeGenerationRequest& request) const
{
    QStringList lines{qtTrId("codeGen.detail.appName").arg(request.appName),
                      qtTrId("codeGen.detail.appType").arg(displayName(request.appType))};
    if (request.appType == AppType::mobileApp)
        lines << qtTrId("codeGen.detail.framework").arg(displayName(request.mobileFramework));
    // A full-stack app matches neither condition, so it gets only the name, type and output lines.
    if (request.appType == AppType::backendOnly) {
        lines << qtTrId("codeGen.detail.framework").arg(displayName(request.backendFramework))
              << qtTrId("codeGen.detail.database").arg(displayName(request.databaseType));
    }
    return lines << qtTrId("codeGen.detail.output").arg(request.outputPath);
}
