#include "wizard/pages/Step1DescriptionView.h"

#include "ui/PasteableTextField.h"
#include "ui/PasteableTextView.h"

#include <QRegularExpression>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

Step1DescriptionView::Step1DescriptionView()
    : WizardStepView(qtTrId("codeGen.scriptTitle"), qtTrId("codeGen.scriptSubtitle")), m_name(new PasteableTextField),
      m_description(new PasteableTextView)
{
    m_name->setMaxLength(50);
    m_name->setPlaceholderText(qtTrId("codeGen.scriptNamePlaceholder"));
    addField(qtTrId("codeGen.scriptName"), m_name);
    column().setStretchFactor(addField(qtTrId("codeGen.scriptWhatToDo"), m_description), 1);
    setFocusProxy(m_name);
}

QWidget* Step1DescriptionView::missingInput() const
{
    // The file is named after these.
    static const QRegularExpression letterOrDigit(uR"([\p{L}\p{N}])"_s);
    if (!m_name->text().contains(letterOrDigit))
        return m_name;
    return m_description->toPlainText().trimmed().isEmpty() ? m_description : nullptr;
}

void Step1DescriptionView::saveData(CodeGenerationRequest& request) const
{
    request.appName = m_name->text();
    request.problemSolving = m_description->toPlainText();
}

void Step1DescriptionView::loadData(const CodeGenerationRequest& request)
{
    m_name->setText(request.appName);
    // Setting the same text would lose the cursor and what can be undone.
    if (m_description->toPlainText() != request.problemSolving)
        m_description->setPlainText(request.problemSolving);
}
