#pragma once

#include "wizard/plans/PlanView.h"
#include "wizard/plans/ScreenDesignResult.h"

class QComboBox;
class ScreenCards;

/// The screens of a mobile app, for the user to revise, or to replace with a built-in pattern.
class ScreenApprovalView : public PlanView
{
public:
    const QList<ScreenDefinition>& screens() const { return m_design.screens; }

protected:
    ScreenApprovalView();

    /// Applies to the next design that is shown.
    void setFramework(MobileFramework framework) { m_framework = framework; }
    void showDesign(const ScreenDesignResult& design);
    bool hasPlan() const override { return !screens().isEmpty(); }

private:
    void usePattern(int item);

    ScreenDesignResult m_design;
    MobileFramework m_framework = MobileFramework::flutter;
    QComboBox* const m_patternBox; ///< the model's own design, then the built-in patterns
    ScreenCards* const m_cards;
};
