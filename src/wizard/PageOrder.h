#pragma once

#include <QList>

enum class WizardPage { description, techStack, outputPath, scriptDetail };

/// The pages that an order is made on, and the one that the user has reached.
class PageOrder
{
public:
    WizardPage current() const { return m_pages.at(m_index); }
    int index() const { return m_index; }
    int totalSteps() const { return int(m_pages.size()); }
    bool isFirst() const { return m_index == 0; }
    bool isLast() const { return m_index == totalSteps() - 1; }

    /// Both stay where they are at the end of the list.
    void goOn() { m_index += !isLast(); }
    void goBack() { m_index -= !isFirst(); }

private:
    QList<WizardPage> m_pages{WizardPage::description, WizardPage::techStack, WizardPage::outputPath,
                              WizardPage::scriptDetail};
    int m_index = 0;
};
