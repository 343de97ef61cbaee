#pragma once

#include "codegen/request/GenerationOptions.h"

#include <QList>

enum class WizardPage {
    description,
    competitors, ///< in no list of pages: never shown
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

/// The pages that an order is made on, and the one that the user has reached.
class PageOrder
{
public:
    WizardPage current() const { return m_pages.at(m_index); }
    WizardPage last() const { return m_pages.last(); }
    int index() const { return m_index; }
    int totalSteps() const { return int(m_pages.size()); }
    bool isFirst() const { return m_index == 0; }
    bool isLast() const { return m_index == totalSteps() - 1; }

    /// Both stay where they are at the end of the list.
    void goOn() { m_index += !isLast(); }
    void goBack() { m_index -= !isFirst(); }
    /// Takes the pages of this kind of project, and stays on the present one. Where they lack it, it goes to the first.
    void follow(AppType type);

private:
    static QList<WizardPage> pagesFor(AppType type);

    QList<WizardPage> m_pages = pagesFor(AppType::script);
    int m_index = 0;
};
