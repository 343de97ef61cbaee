/*
 * Keeps track of the current page of a list and updates the buttons and the page label to match.
 * The buttons and the page size lead to `goToPage`, which tells the list to load other rows; the
 * derived class reports the number of rows through `setRowCount`.
 */
#include "ui/table/PageBar.h"

#include "ui/labels/Label.h"

#include <QComboBox>

PageBar::PageBar(const Texts& texts, Button::Kind buttons)
    : m_previousButton(new Button(texts.previous, buttons)), m_nextButton(new Button(texts.next, buttons)),
      m_pageLabel(new Label({}, Theme::Text::caption, Label::Tone::normal)),
      m_countLabel(new Label({}, Theme::Text::caption)), m_pageSize(new QComboBox), m_pageText(texts.pageOf)
{
    for (const int size : pageSizes)
        m_pageSize->addItem(texts.perPage.arg(size));
    // Selects 50 rows. No signal is sent, because the connections are made further down.
    m_pageSize->setCurrentIndex(1);
    m_pageSize->setAccessibleName(texts.pageSize);
    m_pageLabel->setWordWrap(false);
    m_countLabel->setWordWrap(false);

    for (Button* button : {m_previousButton, m_nextButton})
        button->acceptDoubleClicks();
    connect(m_previousButton, &Button::clicked, this, [this] { goToPage(m_currentPage - 1); });
    connect(m_nextButton, &Button::clicked, this, [this] { goToPage(m_currentPage + 1); });
    connect(m_pageSize, &QComboBox::currentIndexChanged, this, [this] { goToPage(0); });
}

qsizetype PageBar::pageSize() const
{
    return pageSizes[m_pageSize->currentIndex()];
}

qsizetype PageBar::pageCount() const
{
    // Rounds up: 101 rows at 50 per page make 3 pages. An empty list still has one.
    return std::max<qsizetype>(1, (m_rowCount + pageSize() - 1) / pageSize());
}

void PageBar::goToPage(qsizetype page)
{
    m_currentPage = page;
    updatePaginationControls();
    // Sent last, so that a slot already gets the new `offset`.
    Q_EMIT pageChanged();
}

void PageBar::setRowCount(qsizetype count)
{
    m_rowCount = count;
    m_currentPage = std::min(m_currentPage, pageCount() - 1);
    updatePaginationControls();
}

void PageBar::updatePaginationControls()
{
    m_pageLabel->setText(m_pageText.arg(m_currentPage + 1).arg(pageCount()));
    m_previousButton->setEnabled(m_currentPage > 0);
    m_nextButton->setEnabled(m_currentPage + 1 < pageCount());
}
