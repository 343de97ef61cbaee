/*
 * Lays out the paging controls in a row and switches between a spinner and the number of entries.
 * A caller uses `showBusy` before a load and `showCount` after it.
 */
#include "workflows/manager/PagingBar.h"

#include "ui/labels/Label.h"
#include "ui/labels/Spinner.h"

#include <QComboBox>
#include <QHBoxLayout>

using namespace Qt::StringLiterals;

PagingBar::PagingBar()
    : PageBar({.previous = qtTrId("policyManager.prevPage"),
               .next = qtTrId("policyManager.nextPage"),
               .pageOf = qtTrId("policyManager.pageOf"),
               .perPage = qtTrId("policyManager.perPage"),
               .pageSize = qtTrId("policyManager.pageSize")},
              Button::Kind::secondary),
      m_spinner(new Spinner)
{
    auto* row = new QHBoxLayout(this);
    for (QWidget* part : QList<QWidget*>{m_previousButton, m_nextButton, m_pageLabel,
                                         new Label(u"·"_s, Theme::Text::caption), m_countLabel, m_spinner})
        row->addWidget(part);
    row->addStretch();
    row->addWidget(m_pageSize);
    // Gives the label a text and hides the spinner before anything is loaded.
    showCount(0, false);
}

void PagingBar::showBusy()
{
    m_countLabel->hide();
    m_spinner->show();
}

void PagingBar::showCount(qsizetype count, bool isFiltered)
{
    m_spinner->hide();
    // Only the unfiltered text passes the number to `qtTrId` itself, which picks the plural form.
    m_countLabel->setText(isFiltered ? qtTrId("policyManager.matching").arg(count)
                                     : qtTrId("policyManager.entryCount", int(count)));
    m_countLabel->show();
    // This is the total over all pages, not the rows on the current one.
    setRowCount(count);
}
