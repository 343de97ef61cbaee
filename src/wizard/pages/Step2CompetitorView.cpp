/*
 * Shows one large text field for competing products and copies its plain text to and from the
 * request without checking it.
 */
#include "wizard/pages/Step2CompetitorView.h"

#include "ui/controls/PasteableTextView.h"

#include <QVBoxLayout>

Step2CompetitorView::Step2CompetitorView()
    : WizardStepView(qtTrId("codeGen.step2Title"), qtTrId("codeGen.step2Subtitle")),
      m_competitors(new PasteableTextView(qtTrId("codeGen.competitorsPlaceholder")))
{
    // The field gets the spare height of the page.
    column().setStretchFactor(addField(qtTrId("codeGen.competitors"), m_competitors), 1);
}

void Step2CompetitorView::saveData(CodeGenerationRequest& request) const
{
    request.competitors = m_competitors->toPlainText();
}

void Step2CompetitorView::loadData(const CodeGenerationRequest& request)
{
    // Replacing the text also resets the cursor and the undo history.
    m_competitors->setPlainText(request.competitors);
}
