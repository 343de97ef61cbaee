#pragma once

#include "wizard/pages/LastStepView.h"

/// The last page for a script.
class Step5ScriptDetailView : public LastStepView
{
public:
    Step5ScriptDetailView() : LastStepView(qtTrId("codeGen.readyToGenerateScriptSubtitle")) {}

private:
    QStringList summary(const CodeGenerationRequest& request) const override;
};
