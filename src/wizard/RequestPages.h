#pragma once

#include "codegen/request/CodeGenerationRequest.h"
#include "wizard/GenerationType.h"
#include "wizard/PageOrder.h"

#include <QMap>
#include <QStackedWidget>

class LLMPickerView;
class WizardStepView;

/// The request for one project, and the pages that fill it in. Each page is created when it's first needed.
class RequestPages : public QStackedWidget
{
    Q_OBJECT

public:
    RequestPages();

    const PageOrder& order() const { return m_order; }
    WizardStepView& currentPage() const { return *m_pages.value(m_order.current()); }
    /// The picker for the model, which is on the last page.
    LLMPickerView& llmPicker();
    AppType appType() const { return m_request.appType; }
    /// The saved request, without any plans that this kind of project doesn't use.
    CodeGenerationRequest request() const;

    /// These functions save the current page first.
    void proceed();
    void goBack();
    void handleGenerationTypeChanged(GenerationType type);
    QString description();
    /// Uses this text as the description if there isn't one yet. Returns whether it's the description now.
    bool suggestDescription(const QString& description);

Q_SIGNALS:
    /// Another page is shown, or the list of pages has changed.
    void stepChanged();
    void validationChanged();
    /// The first page wants to switch to the pages for this type.
    void generationTypeChanged(GenerationType type);

private:
    WizardStepView& pageFor(WizardPage page);
    void handleAppTypeChanged(AppType type);
    void showStep();

    CodeGenerationRequest m_request;
    QString m_checkedDescription; ///< the last description that was searched for a language
    PageOrder m_order;
    QMap<WizardPage, WizardStepView*> m_pages;
};
