#pragma once

#include "chat/explanation/ExplanationAnswer.h"

#include <QWidget>

class PaneHeader;
class ScrollView;
class QVBoxLayout;

/// The answers of a session, a card for each.
class AnswersPane : public QWidget
{
    Q_OBJECT

public:
    AnswersPane();

    /// Kept free at the right of the cards and their header.
    int scrollBarWidth() const;

    /// Removes all cards.
    void begin(const QString& title);
    /// The first card is shown from its top; a later one scrolls the pane to its end.
    void add(const QString& question, const ExplanationAnswer& answer);

private:
    PaneHeader* m_header;
    ScrollView* m_scrolling;
    QVBoxLayout* m_cards = nullptr;
    QStringList m_allExplanations;
    bool m_staysAtEnd = false; ///< a new card gets its height only when the event loop runs
};
