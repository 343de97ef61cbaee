#include "workflows/manager/PagingBar.h"

#include "ui/controls/Button.h"
#include "ui/labels/Label.h"
#include "ui/labels/Spinner.h"

#include <QComboBox>
#include <QHBoxLayout>

using namespace Qt::StringLiterals;

PagingBar::PagingBar()
    : m_previous(new Button(qtTrId("policyManager.prevPage"))), m_next(new Button(qtTrId("policyManager.nextPage"))),
      m_pageLabel(new Label({}, Theme::Text::caption, Label::Tone::normal)),
      m_countLabel(new Label({}, Theme::Text::caption)), m_spinner(new Spinner), m_pageSize(new QComboBox)
{
    for (const int size : {25, 50, 100, 200})
        m_pageSize->addItem(qtTrId("policyManager.perPage").arg(size), size);
    m_pageSize->setCurrentIndex(1);
    m_pageSize->setAccessibleName(qtTrId("policyManager.pageSize"));
    m_pageLabel->setWordWrap(false);
    m_countLabel->setWordWrap(false);

    auto* row = new QHBoxLayout(this);
    row->setContentsMargins({});
    row->setSpacing(Theme::step * 2);
    for (QWidget* part : QList<QWidget*>{m_previous, m_next, m_pageLabel, new Label(u"·"_s, Theme::Text::caption),
                                         m_countLabel, m_spinner})
        row->addWidget(part);
    row->addStretch();
    row->addWidget(m_pageSize);

    connect(m_previous, &Button::clicked, this, [this] { turnTo(m_currentPage - 1); });
    connect(m_next, &Button::clicked, this, [this] { turnTo(m_currentPage + 1); });
    connect(m_pageSize, &QComboBox::currentIndexChanged, this, [this] { turnTo(0); });
    showCount(0, false);
}

qsizetype PagingBar::pageSize() const
{
    return m_pageSize->currentData().toInt();
}

void PagingBar::rewind()
{
    m_currentPage = m_count = 0;
    updatePaginationControls();
}

void PagingBar::showBusy()
{
    m_countLabel->hide();
    m_spinner->show();
}

void PagingBar::showCount(qsizetype count, bool isFiltered)
{
    m_count = count;
    m_spinner->hide();
    m_countLabel->setText(isFiltered ? qtTrId("policyManager.matching").arg(count)
                                     : qtTrId("policyManager.entryCount", int(count)));
    m_countLabel->show();
    updatePaginationControls();
}

void PagingBar::turnTo(qsizetype page)
{
    m_currentPage = page;
    updatePaginationControls();
    Q_EMIT moved();
}

void PagingBar::updatePaginationControls()
{
    const qsizetype pageCount = std::max<qsizetype>(1, (m_count + pageSize() - 1) / pageSize());
    m_pageLabel->setText(qtTrId("policyManager.pageOf").arg(m_currentPage + 1).arg(pageCount));
    m_previous->setEnabled(m_currentPage > 0);
    m_next->setEnabled(m_currentPage + 1 < pageCount);
}
