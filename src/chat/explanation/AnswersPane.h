#pragma once

#include "chat/explanation/ExplanationAnswer.h"

#include <QWidget>

class PaneHeader;
class ScrollView;
class QVBoxLayout;

/// The answers in a session, with a card for each.
class AnswersPane : public QWidget
{
    Q_OBJECT

public:
    AnswersPane();

    /// This width is kept free to the right of the cards and their header.
    int scrollBarWidth() const;

    /// Removes all cards.
    void begin(const QString& title);
    /// Shows the beginning of the first card. For later ones, scrolls to the end.
    void add(const QString& question, const ExplanationAnswer& answer);

private:
    PaneHeader* m_header;
    ScrollView* m_scrolling;
    QVBoxLayout* m_cards = nullptr;
    QStringList m_allExplanations;
    bool m_staysAtEnd = false; ///< scrolls to the end again once a new card has its height
};
