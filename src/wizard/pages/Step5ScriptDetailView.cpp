/*
 * Lists what is about to be generated for a script, ending with the full path of its source file.
 */
#include "wizard/pages/Step5ScriptDetailView.h"

#include "generators/scripts/ScriptFiles.h"

#include <QDir>

QStringList Step5ScriptDetailView::summary(const CodeGenerationRequest& request) const
{
    QStringList systems;
    for (const TargetOS system : request.targetOperatingSystems)
        systems << displayName(system).toString();
    // Sorted by the displayed names, so the order in the request doesn't matter.
    systems.sort();

    QStringList lines{qtTrId("codeGen.detail.name").arg(request.appName),
                      qtTrId("codeGen.detail.language").arg(displayName(request.scriptLanguage))};
    // Without target systems, the line is left out.
    if (!systems.isEmpty())
        lines << qtTrId("codeGen.detail.systems").arg(systems.join(u", "));
    return lines
           << qtTrId("codeGen.detail.output").arg(QDir(request.outputPath).filePath(ScriptFiles::source(request)));
}
