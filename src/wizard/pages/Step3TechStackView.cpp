/*
 * Switches one page between the options for a script and those for an application, depending on
 * the app type of the loaded request. Only the visible group is saved.
 */
#include "wizard/pages/Step3TechStackView.h"

#include "wizard/groups/ApplicationGroup.h"
#include "wizard/groups/ScriptGroup.h"

#include <QVBoxLayout>

Step3TechStackView::Step3TechStackView() : m_script(addGroup(new ScriptGroup))
{
    column().setStretchFactor(m_script, 1);
}

void Step3TechStackView::saveData(CodeGenerationRequest& request) const
{
    // isVisible() would also be false while the page itself isn't shown. The application group
    // exists whenever the script group is hidden, because loadData() creates it first.
    if (m_script->isHidden())
        m_application->saveData(request);
    else
        m_script->saveData(request);
}

void Step3TechStackView::loadData(const CodeGenerationRequest& request)
{
    const AppType type = request.appType;
    const bool isScript = type == AppType::script;
    setHeading(textFor(type, QT_TRID_NOOP("codeGen.step3Title"), QT_TRID_NOOP("codeGen.scriptLanguageTitle")),
               textFor(type, QT_TRID_NOOP("codeGen.step3Subtitle"), QT_TRID_NOOP("codeGen.scriptLanguageSubtitle")));
    if (!isScript && !m_application) {
        m_application = addGroup(new ApplicationGroup);
        column().setStretchFactor(m_application, 1);
        connect(m_application, &ApplicationGroup::appTypeChanged, this, &WizardStepView::appTypeChanged);
    }
    m_script->setVisible(isScript);
    if (m_application)
        m_application->setVisible(!isScript);
    // The cast gives both branches a common type, as neither group class derives from the other.
    setFocusProxy(isScript ? static_cast<QWidget*>(m_script) : m_application);
    WizardStepView::loadData(request);
}
