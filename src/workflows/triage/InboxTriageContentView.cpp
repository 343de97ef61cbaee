/*
 * Shows one group of a finished triage at a time, as cards below a row of tabs. Choosing a tab
 * hands that group to the card list, which calls back into the view for each card it needs. The
 * cards report clicks as signals, and the view finds the email again by its id. Skipping and
 * approving change the view's own copy of the result, while the state of the replies is kept in
 * m_replies, which has to outlive the view.
 */
#include "workflows/triage/InboxTriageContentView.h"

#include "ui/controls/Button.h"
#include "ui/controls/SegmentedControl.h"
#include "ui/labels/Label.h"
#include "workflows/triage/TriageCard.h"
#include "workflows/triage/TriageCardList.h"

#include <QVBoxLayout>

using namespace Qt::StringLiterals;

// The result needs at least one group, because loading the emails looks up the selected group
// without a check. The tabs start with empty titles, one for each group.
InboxTriageContentView::InboxTriageContentView(const InboxTriageResult& result, TriageReplies& replies)
    : m_result(result), m_replies(replies), m_tabButtons(new SegmentedControl(QStringList(result.categories.size()))),
      m_cardList(new TriageCardList(std::bind_front(&InboxTriageContentView::createEmailCard, this)))
{
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins(0, Theme::step * 4, 0, Theme::step * 4);
    column->setSpacing(Theme::step * 3);
    column->addWidget(m_tabButtons, 0, Qt::AlignHCenter);
    column->addWidget(m_cardList, 1);
    column->addLayout(newFooter());

    const auto& groups = result.categories;
    const auto firstFilledGroup =
        std::ranges::find_if(groups, [](const TriageCategory& group) { return !group.emails.isEmpty(); });
    // With groups of 0, 0 and 5 emails, this selects index 2.
    if (firstFilledGroup != groups.end())
        m_tabButtons->setCurrentIndex(int(firstFilledGroup - groups.begin()));
    // Connected after the first selection, so that the emails aren't loaded twice. The explicit
    // call below also covers the case that the index didn't change.
    connect(m_tabButtons, &QTabBar::currentChanged, this, &InboxTriageContentView::reloadEmails);
    updateTabCounts();
    reloadEmails();
}

QLayout* InboxTriageContentView::newFooter()
{
    auto* remark = new Label(qtTrId("triage.scanned").arg(m_result.scannedCount), Theme::Text::caption);
    if (m_result.unsortedCount > 0) {
        remark->setText(qtTrId("triage.unsorted").arg(m_result.unsortedCount));
        remark->setTone(Label::Tone::warning);
    }
    auto* sendAll = new Button(qtTrId("triage.sendAll"));
    auto* done = new Button(qtTrId("common.done"), Button::Kind::primary);
    connect(sendAll, &Button::clicked, this, &InboxTriageContentView::sendAllApproved);
    connect(done, &Button::clicked, this, [this] { window()->close(); });

    auto* row = new QHBoxLayout;
    row->setContentsMargins(Theme::step * 5, 0, Theme::step * 5, 0);
    row->setSpacing(Theme::step * 2);
    row->addWidget(remark, 1);
    row->addWidget(sendAll);
    row->addWidget(done);
    return row;
}

QList<TriagedEmail>& InboxTriageContentView::selectedEmails()
{
    return m_result.categories[m_tabButtons->currentIndex()].emails;
}

void InboxTriageContentView::updateTabCounts()
{
    int index = 0;
    for (const TriageCategory& category : std::as_const(m_result.categories))
        m_tabButtons->setTabText(index++, u"%1 (%2)"_s.arg(category.name).arg(category.emails.size()));
}

void InboxTriageContentView::reloadEmails()
{
    m_cardList->showEmails(selectedEmails());
}

QWidget* InboxTriageContentView::createEmailCard(const TriagedEmail& email)
{
    auto* card = new TriageCard(email, m_replies);
    // Captures the id instead of the email, because the card list passes a temporary that is gone
    // once the card has been made.
    connect(card, &TriageCard::skipped, this, [this, card, id = email.original.id] { skipEmail(id, card); });
    connect(card, &TriageCard::approved, this, [this, id = email.original.id] { approveEmail(id); });
    return card;
}

/// Removes a single card instead of reloading the list, which would scroll it.
void InboxTriageContentView::skipEmail(const QString& id, QWidget* card)
{
    selectedEmails().removeIf([&](const TriagedEmail& email) { return email.original.id == id; });
    card->hide();
    // The card is still emitting its signal here, so it can't be deleted right away.
    card->deleteLater();
    updateTabCounts();
    // Shows the message for an empty group.
    if (selectedEmails().isEmpty())
        reloadEmails();
}

void InboxTriageContentView::approveEmail(const QString& id)
{
    const auto email =
        std::ranges::find_if(selectedEmails(), [&](const TriagedEmail& each) { return each.original.id == id; });
    if (email == selectedEmails().end())
        return;
    email->isApproved = true;
    // send() takes a copy, so the group may change while the reply is on its way.
    start(m_replies.send(*email, u"Inbox triage reply approved by user"_s), "sending a reply");
}

void InboxTriageContentView::sendAllApproved()
{
    QList<TriagedEmail> approvedEmails;
    for (const TriageCategory& category : std::as_const(m_result.categories))
        std::ranges::copy_if(category.emails, std::back_inserter(approvedEmails), &TriagedEmail::isApproved);
    // sendAll() drops replies that are being sent, were sent or were opened, but tries refused
    // ones again.
    start(m_replies.sendAll(approvedEmails), "sending all replies");
}
