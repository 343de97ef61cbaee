#pragma once

#include <QWidget>

class Button;
class Label;
class QComboBox;
class Spinner;

/// Under a list that is shown a page at a time: which page, of how many, and how long.
class PagingBar : public QWidget
{
    Q_OBJECT

public:
    PagingBar();

    qsizetype pageSize() const;
    qsizetype offset() const { return m_currentPage * pageSize(); }

    /// Goes to the first page of a list whose length isn't known yet.
    void rewind();
    void showBusy();
    /// Ends `showBusy`.
    void showCount(qsizetype count, bool isFiltered);

Q_SIGNALS:
    /// The user wants other rows.
    void moved();

private:
    void turnTo(qsizetype page);
    void updatePaginationControls();

    qsizetype m_currentPage = 0;
    qsizetype m_count = 0;
    Button* const m_previous;
    Button* const m_next;
    Label* const m_pageLabel;
    Label* const m_countLabel;
    Spinner* const m_spinner;
    QComboBox* const m_pageSize;
};
