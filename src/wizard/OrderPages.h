#pragma once

#include "codegen/request/CodeGenerationRequest.h"
#include "wizard/GenerationType.h"
#include "wizard/PageOrder.h"

#include <QMap>
#include <QStackedWidget>

class LLMPickerView;
class WizardStepView;

/// The request of one order, and the pages that fill it, one at a time. A page is made when it is first needed.
class OrderPages : public QStackedWidget
{
    Q_OBJECT

public:
    OrderPages();

    const PageOrder& order() const { return m_order; }
    WizardStepView& page() const { return *m_pages.value(m_order.current()); }
    /// Of the last page.
    LLMPickerView& llmPicker();
    AppType appType() const { return m_request.appType; }
    /// What the pages have saved, without the plans that its kind of project has no use for.
    CodeGenerationRequest request() const;

    /// Each of these saves the page on display first.
    void goOn();
    void goBack();
    void handleGenerationTypeChanged(GenerationType type);
    /// Becomes the description unless there is another already.
    bool suggestDescription(const QString& description);

Q_SIGNALS:
    /// Another page is shown, or the list of pages has changed.
    void stepChanged();
    void validationChanged();
    /// The first page asks for the pages of this type.
    void generationTypeChanged(GenerationType type);

private:
    WizardStepView& view(WizardPage page);
    void handleAppTypeChanged(AppType type);
    void showStep();

    CodeGenerationRequest m_request;
    QString m_readDescription; ///< from which the language was preselected
    PageOrder m_order;
    QMap<WizardPage, WizardStepView*> m_pages;
};
