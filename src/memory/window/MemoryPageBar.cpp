#include "memory/window/MemoryPageBar.h"

#include "ui/controls/Button.h"
#include "ui/labels/Label.h"

#include <QComboBox>
#include <QHBoxLayout>

MemoryPageBar::MemoryPageBar()
    : m_previous(new Button(qtTrId("memory.previous"), Button::Kind::quiet)),
      m_next(new Button(qtTrId("memory.next"), Button::Kind::quiet)),
      m_pageLabel(new Label({}, Theme::Text::caption, Label::Tone::normal)),
      m_countLabel(new Label({}, Theme::Text::caption)), m_pageSize(new QComboBox)
{
    for (const int size : {25, 50, 100, 200})
        m_pageSize->addItem(qtTrId("memory.perPage").arg(size), size);
    m_pageSize->setCurrentIndex(1);
    m_pageSize->setAccessibleName(qtTrId("memory.pageSize"));
    m_pageSize->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    m_pageLabel->setWordWrap(false);
    m_pageLabel->setContentsMargins(0, 0, Theme::step * 2, 0);
    m_countLabel->setWordWrap(false);

    auto* row = new QHBoxLayout(this);
    row->setContentsMargins({});
    row->setSpacing(Theme::step);
    row->addWidget(m_previous);
    row->addWidget(m_next);
    row->addWidget(m_pageLabel);
    row->addWidget(m_countLabel, 1);
    row->addWidget(m_pageSize);

    connect(m_previous, &Button::clicked, this, [this] { turnTo(m_currentPage - 1); });
    connect(m_next, &Button::clicked, this, [this] { turnTo(m_currentPage + 1); });
    connect(m_pageSize, &QComboBox::currentIndexChanged, this, [this] { turnTo(0); });
}

qsizetype MemoryPageBar::pageSize() const
{
    return m_pageSize->currentData().toInt();
}

void MemoryPageBar::setCount(qsizetype count)
{
    const qsizetype pages = std::max<qsizetype>(1, (count + pageSize() - 1) / pageSize());
    m_currentPage = std::min(m_currentPage, pages - 1);
    m_previous->setEnabled(m_currentPage > 0);
    m_next->setEnabled(m_currentPage + 1 < pages);
    m_pageLabel->setText(qtTrId("memory.page").arg(m_currentPage + 1).arg(pages));
    for (QWidget* part : QList<QWidget*>{m_previous, m_next, m_pageLabel})
        part->setVisible(pages > 1);
    m_pageSize->setVisible(count > m_pageSize->itemData(0).toInt());
    m_countLabel->setText(count > 0 ? qtTrId("memory.count", int(count)) : QString());
}

void MemoryPageBar::turnTo(qsizetype page)
{
    m_currentPage = page;
    Q_EMIT moved();
}
