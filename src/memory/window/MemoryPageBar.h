#pragma once

#include <QWidget>

class Button;
class Label;
class QComboBox;

/// Which page of the facts is shown. Of its controls only those are visible that the number of facts gives a use.
class MemoryPageBar : public QWidget
{
    Q_OBJECT

public:
    MemoryPageBar();

    qsizetype pageSize() const;
    qsizetype offset() const { return m_currentPage * pageSize(); }

    /// From a page that is gone it moves to the last one, without a signal.
    void setCount(qsizetype count);
    void turnTo(qsizetype page);

Q_SIGNALS:
    void moved();

private:
    qsizetype m_currentPage = 0;
    Button* const m_previous;
    Button* const m_next;
    Label* const m_pageLabel;
    Label* const m_countLabel;
    QComboBox* const m_pageSize;
};
