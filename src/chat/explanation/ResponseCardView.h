#pragma once

#include "chat/explanation/ExplanationAnswer.h"
#include "chat/window/conversation/FlowingWidget.h"
#include "ui/DynamicBackgroundView.h"

/// An answer in the explanation window, below its question.
class ResponseCardView : public FlowingWidget<DynamicBackgroundView>
{
public:
    /// The first answer in a session doesn't have a question.
    ResponseCardView(const QString& question, const ExplanationAnswer& answer);
};
