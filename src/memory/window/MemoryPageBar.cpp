/*
 * Arranges the controls inherited from the page bar in one row, and hides those that a short list
 * has no use for whenever the number of facts is set.
 */
#include "memory/window/MemoryPageBar.h"

#include "ui/labels/Label.h"

#include <QComboBox>
#include <QHBoxLayout>

MemoryPageBar::MemoryPageBar()
    : PageBar({.previous = qtTrId("memory.previous"),
               .next = qtTrId("memory.next"),
               .pageOf = qtTrId("memory.page"),
               .perPage = qtTrId("memory.perPage"),
               .pageSize = qtTrId("memory.pageSize")},
              Button::Kind::quiet)
{
    m_pageSize->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    m_pageLabel->setContentsMargins(0, 0, Theme::step * 2, 0);

    auto* row = new QHBoxLayout(this);
    row->setSpacing(Theme::step);
    row->addWidget(m_previousButton);
    row->addWidget(m_nextButton);
    row->addWidget(m_pageLabel);
    row->addWidget(m_countLabel, 1);
    row->addWidget(m_pageSize);
}

void MemoryPageBar::setCount(qsizetype count)
{
    // Comes first, because `pageCount()` below must already reflect the new number.
    setRowCount(count);
    for (QWidget* part : QList<QWidget*>{m_previousButton, m_nextButton, m_pageLabel})
        part->setVisible(pageCount() > 1);
    // Stays hidden while the first size in `pageSizes` holds all the facts.
    m_pageSize->setVisible(count > pageSizes[0]);
    m_countLabel->setText(count > 0 ? qtTrId("memory.count", int(count)) : QString());
}
