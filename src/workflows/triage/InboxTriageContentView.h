#pragma once

#include "workflows/triage/InboxTriageResult.h"

#include <QWidget>

class SegmentedControl;
class TriageCardList;
class TriageReplies;

/// The result of a triage, one group at a time. Skipping an email only removes it from this view.
class InboxTriageContentView : public QWidget
{
public:
    InboxTriageContentView(const InboxTriageResult& result, TriageReplies& replies);

private:
    QLayout* newFooter();
    QList<TriagedEmail>& selectedEmails();
    void updateTabCounts();
    void reloadEmails();
    QWidget* createEmailCard(const TriagedEmail& email);
    void skipEmail(const QString& id, QWidget* card);
    void approveEmail(const QString& id);
    void sendAllApproved();

    InboxTriageResult m_result;
    TriageReplies& m_replies;
    SegmentedControl* const m_tabButtons;
    TriageCardList* const m_cardList;
};
