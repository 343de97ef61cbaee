#pragma once

#include "wizard/pages/LastStepView.h"

/// The last page for an app.
class Step6GenerateView : public LastStepView
{
public:
    Step6GenerateView() : LastStepView(qtTrId("codeGen.readyToGenerateAppSubtitle")) {}

private:
    QStringList summary(const CodeGenerationRequest& request) const override;
};
