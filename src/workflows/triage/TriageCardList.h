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
    void advance();

    const CardMaker m_makeCard;
    QVBoxLayout* m_column = nullptr;
    QList<TriagedEmail> m_waiting;
    QList<QWidget*> m_oldCards; ///< hidden, with the cards of earlier lists
    QTimer m_next;
};
