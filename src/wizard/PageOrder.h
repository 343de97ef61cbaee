#pragma once

#include "codegen/request/GenerationOptions.h"

#include <QList>

enum class WizardPage {
    description,
    competitors, ///< never shown: no list of pages includes it
    techStack,
    appType,
    mobile,
    frontend,
    backend,
    outputPath,
    modelApproval,
    screenApproval,
    scriptDetail,
    generate
};

/// The pages for one project, and which of them the user has reached.
class PageOrder
{
public:
    WizardPage current() const { return m_pages.at(m_index); }
    WizardPage last() const { return m_pages.last(); }
    int index() const { return m_index; }
    int totalSteps() const { return int(m_pages.size()); }
    bool isFirst() const { return m_index == 0; }
    bool isLast() const { return m_index == totalSteps() - 1; }

    /// `proceed` and `goBack` stop at the ends of the list.
    void proceed() { m_index += !isLast(); }
    void goBack() { m_index -= !isFirst(); }
    /// Switches to the pages for this kind of project. Stays on the current page if they include it, otherwise goes to
    /// the first.
    void switchTo(AppType type);

private:
    static QList<WizardPage> pagesFor(AppType type);

    QList<WizardPage> m_pages = pagesFor(AppType::script);
    int m_index = 0;
};
