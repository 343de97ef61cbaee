#pragma once

#include "ui/layout/ScrollView.h"
#include "workflows/triage/InboxTriageResult.h"

#include <functional>
#include <QTimer>

class QVBoxLayout;

/// Scrolls through cards. It makes them as the user comes near, and makes and destroys only a few at a time, so that
/// hundreds don't hold up the window.
class TriageCardList : public ScrollView
{
public:
    using CardMaker = std::function<QWidget*(const TriagedEmail&)>;

    explicit TriageCardList(CardMaker makeCard);

    /// In place of the cards that are there.
    void showEmails(const QList<TriagedEmail>& emails);

private:
    void advance();

    const CardMaker m_makeCard;
    QVBoxLayout* m_column = nullptr;
    QList<TriagedEmail> m_waiting;
    QList<QWidget*> m_discarded; ///< hidden, with the cards of earlier lists
    QTimer m_next;
};
