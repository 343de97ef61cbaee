#include "ui/table/PageBar.h"

#include "ui/labels/Label.h"

#include <QComboBox>

PageBar::PageBar(const Texts& texts, Button::Kind buttons)
    : m_previous(new Button(texts.previous, buttons)), m_next(new Button(texts.next, buttons)),
      m_pageLabel(new Label({}, Theme::Text::caption, Label::Tone::normal)),
      m_countLabel(new Label({}, Theme::Text::caption)), m_pageSize(new QComboBox), m_pageOf(texts.pageOf)
{
    for (const int size : pageSizes)
        m_pageSize->addItem(texts.perPage.arg(size));
    m_pageSize->setCurrentIndex(1);
    m_pageSize->setAccessibleName(texts.pageSize);
    m_pageLabel->setWordWrap(false);
    m_countLabel->setWordWrap(false);

    for (Button* button : {m_previous, m_next})
        button->setTurnsPages();
    connect(m_previous, &Button::clicked, this, [this] { goToPage(m_currentPage - 1); });
    connect(m_next, &Button::clicked, this, [this] { goToPage(m_currentPage + 1); });
    connect(m_pageSize, &QComboBox::currentIndexChanged, this, [this] { goToPage(0); });
}

qsizetype PageBar::pageSize() const
{
    return pageSizes[m_pageSize->currentIndex()];
}

qsizetype PageBar::pageCount() const
{
    return std::max<qsizetype>(1, (m_rowCount + pageSize() - 1) / pageSize());
}

void PageBar::goToPage(qsizetype page)
{
    m_currentPage = page;
    updatePaginationControls();
    Q_EMIT moved();
}

void PageBar::setRowCount(qsizetype count)
{
    m_rowCount = count;
    m_currentPage = std::min(m_currentPage, pageCount() - 1);
    updatePaginationControls();
}

void PageBar::updatePaginationControls()
{
    m_pageLabel->setText(m_pageOf.arg(m_currentPage + 1).arg(pageCount()));
    m_previous->setEnabled(m_currentPage > 0);
    m_next->setEnabled(m_currentPage + 1 < pageCount());
}
