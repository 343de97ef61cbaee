#pragma once

#include "ui/controls/Button.h"

class Label;
class QComboBox;

/// Under a list that is shown a page at a time: which page, of how many, and how long. A derived class lays the
/// controls out.
class PageBar : public QWidget
{
    Q_OBJECT

public:
    qsizetype pageSize() const;
    qsizetype offset() const { return m_currentPage * pageSize(); }
    void turnTo(qsizetype page);

Q_SIGNALS:
    /// Other rows are wanted.
    void moved();

protected:
    static constexpr int pageSizes[] = {25, 50, 100, 200};

    struct Texts
    {
        QString previous;
        QString next;
        QString pageOf;  ///< with places for the page and the number of pages
        QString perPage; ///< with a place for the number of rows
        QString pageSize;
    };
    PageBar(const Texts& texts, Button::Kind buttons);

    qsizetype pageCount() const;
    /// From a page that is gone it moves to the last one, without a signal.
    void setRowCount(qsizetype count);

    Button* const m_previous;
    Button* const m_next;
    Label* const m_pageLabel;
    Label* const m_countLabel; ///< its text is the derived class's
    QComboBox* const m_pageSize;

private:
    void updatePaginationControls();

    const QString m_pageOf;
    qsizetype m_currentPage = 0;
    qsizetype m_rowCount = 0;
};
