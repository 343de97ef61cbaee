#pragma once

#include "chat/explanation/ExplanationAnswer.h"
#include "chat/window/conversation/FlowingWidget.h"
#include "ui/DynamicBackgroundView.h"

/// One answer of the explanation window, below the question that it answers.
class ResponseCardView : public FlowingWidget<DynamicBackgroundView>
{
    Q_OBJECT

public:
    /// The first answer of a session has no question.
    ResponseCardView(const QString& question, const ExplanationAnswer& answer);
};
