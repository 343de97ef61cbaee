#pragma once

#include "ui/layout/ScrollView.h"
#include "workflows/triage/InboxTriageResult.h"

#include <functional>
#include <QTimer>

class QVBoxLayout;

/// A scrolling list of cards. Creates them as the user scrolls, and creates or deletes only a few at a time, so that
/// hundreds of cards don't freeze the window.
class TriageCardList : public ScrollView
{
public:
    using CardMaker = std::function<QWidget*(const TriagedEmail&)>;

    explicit TriageCardList(CardMaker makeCard);

    /// Replaces the current cards.
    void showEmails(const QList<TriagedEmail>& emails);

private:
    void processNextCards();

    const CardMaker m_makeCard;
    QVBoxLayout* m_cardColumn = nullptr;
    QList<TriagedEmail> m_emailsWithoutCard;
    QList<QWidget*> m_oldLists; ///< hidden until their cards are deleted
    QTimer m_cardTimer;
};
