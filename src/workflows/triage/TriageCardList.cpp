/*
 * Fills a scroll area with cards in small steps, driven by a timer without an interval that fires
 * whenever the event loop is idle. Showing new emails just hides the old list and queues the
 * emails. Each timer turn then creates cards while the end of the list is near, or otherwise
 * deletes old ones, until there is nothing left to do. Scrolling or a new scroll range starts the
 * timer again.
 */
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
    connect(&m_cardTimer, &QTimer::timeout, this, &TriageCardList::processNextCards);
    connect(verticalScrollBar(), &QScrollBar::valueChanged, this, [this] { m_cardTimer.start(); });
    connect(verticalScrollBar(), &QScrollBar::rangeChanged, this, [this] { m_cardTimer.start(); });
}

void TriageCardList::showEmails(const QList<TriagedEmail>& emails)
{
    if (m_cardColumn) {
        // A disabled layout ignores changes, so deleting the cards one by one doesn't arrange the
        // rest again each time.
        m_cardColumn->setEnabled(false);
        m_oldLists.append(m_cardColumn->parentWidget());
        m_oldLists.last()->hide();
    }
    auto* list = new QWidget;
    m_cardColumn = new QVBoxLayout(list);
    m_cardColumn->setSpacing(Theme::step * 3);
    if (emails.isEmpty()) {
        auto* emptyLabel = new CenteredLabel(qtTrId("triage.emptyCategory"), Theme::Text::body, Label::Tone::secondary);
        m_cardColumn->addWidget(emptyLabel);
    } else {
        // Stays the last item and takes up spare space. Cards are inserted before it.
        m_cardColumn->addStretch(1);
    }
    widget()->layout()->addWidget(list);
    ensureVisible(0, 0);
    m_emailsWithoutCard = emails;
    m_cardTimer.start();
}

void TriageCardList::processNextCards()
{
    // At a height of 500, cards are added while fewer than 1'000 pixels remain below the current
    // position.
    const bool isEndNear = verticalScrollBar()->maximum() - verticalScrollBar()->value() < height() * 2;
    for (int count = 0; count < cardsPerTurn; ++count) {
        if (isEndNear && !m_emailsWithoutCard.isEmpty())
            m_cardColumn->insertWidget(m_cardColumn->count() - 1, m_makeCard(m_emailsWithoutCard.takeFirst()));
        else if (m_oldLists.isEmpty())
            m_cardTimer.stop();
        else if (auto* card = m_oldLists.last()->findChild<QWidget*>(QString(), Qt::FindDirectChildrenOnly))
            delete card;
        else
            delete m_oldLists.takeLast();
    }
}
