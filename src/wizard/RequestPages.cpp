/*
 * Leads the user through the pages that fill one request, and keeps the request, the page order
 * and the page on display in step. Each move saves the current page into m_request, changes
 * m_order, and ends in showStep, which loads the request into the page that is now current. That
 * way, m_request carries what one page saves to the pages after it. Most signals from the pages
 * are passed on, but a change of app type is handled here.
 */
#include "wizard/RequestPages.h"

#include "base/EnumTable.h"
#include "codegen/request/RequestedLanguage.h"
#include "wizard/LLMPickerView.h"
#include "wizard/pages/Step1DescriptionView.h"
#include "wizard/pages/Step2CompetitorView.h"
#include "wizard/pages/Step3aFrontendView.h"
#include "wizard/pages/Step3AppTypeView.h"
#include "wizard/pages/Step3bBackendView.h"
#include "wizard/pages/Step3MobileView.h"
#include "wizard/pages/Step3TechStackView.h"
#include "wizard/pages/Step4OutputPathView.h"
#include "wizard/pages/Step5ModelApprovalView.h"
#include "wizard/pages/Step5ScreenApprovalView.h"
#include "wizard/pages/Step5ScriptDetailView.h"
#include "wizard/pages/Step6GenerateView.h"

namespace {
template <typename View> WizardStepView* make()
{
    return new View;
}

constexpr auto pageFactories = enumTable<WizardPage, WizardStepView* (*)()>({
    {WizardPage::description, make<Step1DescriptionView>},
    {WizardPage::competitors, make<Step2CompetitorView>},
    {WizardPage::techStack, make<Step3TechStackView>},
    {WizardPage::appType, make<Step3AppTypeView>},
    {WizardPage::mobile, make<Step3MobileView>},
    {WizardPage::frontend, make<Step3aFrontendView>},
    {WizardPage::backend, make<Step3bBackendView>},
    {WizardPage::outputPath, make<Step4OutputPathView>},
    {WizardPage::modelApproval, make<Step5ModelApprovalView>},
    {WizardPage::screenApproval, make<Step5ScreenApprovalView>},
    {WizardPage::scriptDetail, make<Step5ScriptDetailView>},
    {WizardPage::generate, make<Step6GenerateView>},
});
} // namespace

RequestPages::RequestPages()
{
    showStep();
}

WizardStepView& RequestPages::pageFor(WizardPage page)
{
    if (!m_pages.contains(page)) {
        // A page is created and connected once, then kept, so going back finds the same widget.
        // addWidget makes the stack its owner.
        WizardStepView* newPage = m_pages[page] = pageFactories[int(page)]();
        addWidget(newPage);
        connect(newPage, &WizardStepView::validationChanged, this, &RequestPages::validationChanged);
        connect(newPage, &WizardStepView::generationTypeChanged, this, &RequestPages::generationTypeChanged);
        connect(newPage, &WizardStepView::appTypeChanged, this, &RequestPages::handleAppTypeChanged);
    }
    return *m_pages[page];
}

LLMPickerView& RequestPages::llmPicker()
{
    // The cast needs every list of pages to end in a LastStepView, which means scriptDetail or
    // generate. pageFor creates that page if the user hasn't reached it yet.
    return static_cast<LastStepView&>(pageFor(m_order.last())).llmPicker();
}

CodeGenerationRequest RequestPages::request() const
{
    // Only this copy loses plans. m_request keeps them in case the user returns to a kind of
    // project that uses them.
    CodeGenerationRequest request = m_request;
    if (request.appType == AppType::script)
        request.approvedEntities.clear();
    if (request.appType != AppType::mobileApp || request.approvedEntities.isEmpty())
        request.approvedScreens.clear();
    if (request.appType == AppType::mobileApp)
        request.generateBundleId();
    return request;
}

void RequestPages::proceed()
{
    currentPage().saveData(m_request);
    // If the description hasn't changed, keep the language that the user has chosen.
    if (m_order.isFirst() && std::exchange(m_checkedDescription, m_request.problemSolving) != m_request.problemSolving)
        m_request.scriptLanguage = requestedLanguage(m_request.problemSolving).value_or(m_request.scriptLanguage);
    m_order.proceed();
    showStep();
}

void RequestPages::goBack()
{
    currentPage().saveData(m_request);
    currentPage().leaveForPreviousPage();
    m_order.goBack();
    // A mobile app's pages don't include the one where users choose the kind of app.
    if (m_order.isFirst() && m_request.appType != AppType::script)
        m_order.switchTo(m_request.appType = AppType::fullStack);
    showStep();
}

void RequestPages::handleGenerationTypeChanged(GenerationType type)
{
    // Without this check, asking for an app again would turn a mobileApp into fullStack.
    if (type != generationTypeOf(m_request.appType))
        handleAppTypeChanged(type == GenerationType::script ? AppType::script : AppType::fullStack);
}

void RequestPages::handleAppTypeChanged(AppType type)
{
    // Saves before setting the type, because a page can write its own type into the request, as
    // ApplicationGroup does, and would undo the change.
    currentPage().saveData(m_request);
    m_order.switchTo(m_request.appType = type);
    showStep();
}

QString RequestPages::description()
{
    currentPage().saveData(m_request);
    return m_request.problemSolving;
}

bool RequestPages::suggestDescription(const QString& description)
{
    // Saves first to catch text typed since the page was loaded. Spaces alone count as no
    // description.
    currentPage().saveData(m_request);
    if (m_request.problemSolving.trimmed().isEmpty()) {
        m_request.problemSolving = description;
        currentPage().loadData(m_request);
    }
    return m_request.problemSolving == description;
}

void RequestPages::showStep()
{
    // Every change of m_order must end here, since currentPage relies on the current page having
    // been created.
    WizardStepView& page = pageFor(m_order.current());
    page.loadData(m_request);
    setCurrentWidget(&page);
    Q_EMIT stepChanged();
}
