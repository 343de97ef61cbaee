#include "workflows/triage/TriageCardList.h"

#include "ui/labels/CenteredLabel.h"
#include "ui/labels/Label.h"

#include <QScrollBar>
#include <QVBoxLayout>

namespace {
constexpr int cardsPerTurn = 2;
} // namespace

TriageCardList::TriageCardList(CardMaker makeCard) : m_makeCard(std::move(makeCard))
{
    // Keep a single page and replace the lists inside it, because a scroll area deletes its old widget.
    auto* page = new QWidget;
    auto* lists = new QVBoxLayout(page);
    lists->setContentsMargins(Theme::step * 5, 0, Theme::step * 5, 0);
    setWidget(page);
    connect(&m_next, &QTimer::timeout, this, &TriageCardList::advance);
    connect(verticalScrollBar(), &QScrollBar::valueChanged, this, [this] { m_next.start(); });
    connect(verticalScrollBar(), &QScrollBar::rangeChanged, this, [this] { m_next.start(); });
}

void TriageCardList::showEmails(const QList<TriagedEmail>& emails)
{
    if (m_column) {
        m_column->setEnabled(false);
        m_oldCards.append(m_column->parentWidget());
        m_oldCards.last()->hide();
    }
    auto* list = new QWidget;
    m_column = new QVBoxLayout(list);
    m_column->setContentsMargins({});
    m_column->setSpacing(Theme::step * 3);
    if (emails.isEmpty()) {
        auto* nothing = new CenteredLabel(qtTrId("triage.emptyCategory"), Theme::Text::body, Label::Tone::secondary);
        m_column->addWidget(nothing);
    } else {
        m_column->addStretch(1);
    }
    widget()->layout()->addWidget(list);
    ensureVisible(0, 0);
    m_waiting = emails;
    m_next.start();
}

void TriageCardList::advance()
{
    const bool isEndNear = verticalScrollBar()->maximum() - verticalScrollBar()->value() < height() * 2;
    for (int count = 0; count < cardsPerTurn; ++count) {
        if (isEndNear && !m_waiting.isEmpty())
            m_column->insertWidget(m_column->count() - 1, m_makeCard(m_waiting.takeFirst()));
        else if (m_oldCards.isEmpty())
            m_next.stop();
        else if (auto* card = m_oldCards.last()->findChild<QWidget*>(QString(), Qt::FindDirectChildrenOnly))
            delete card;
        else
            delete m_oldCards.takeLast();
    }
}
