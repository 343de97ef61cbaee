#pragma once

#include "ui/controls/Button.h"

class Label;
class QComboBox;

/// The controls below a list that is split into pages: the current page, the number of pages, and the page size.
/// Derived classes arrange them.
class PageBar : public QWidget
{
    Q_OBJECT

public:
    qsizetype pageSize() const;
    qsizetype offset() const { return m_currentPage * pageSize(); }
    void goToPage(qsizetype page);

Q_SIGNALS:
    /// The list has to show the rows from `offset` on. Also sent if the page size has changed.
    void pageChanged();

protected:
    static constexpr int pageSizes[] = {25, 50, 100, 200};

    /// The translated texts of the controls.
    struct Texts
    {
        QString previous;
        QString next;
        QString pageOf;  ///< with placeholders for the page and the number of pages
        QString perPage; ///< with a placeholder for the number of rows
        QString pageSize;
    };
    PageBar(const Texts& texts, Button::Kind buttons);

    qsizetype pageCount() const;
    /// If the current page no longer exists, goes to the last one, without sending a signal.
    void setRowCount(qsizetype count);

    Button* const m_previousButton;
    Button* const m_nextButton;
    Label* const m_pageLabel;
    Label* const m_countLabel; ///< the derived class sets its text
    QComboBox* const m_pageSize;

private:
    void updatePaginationControls();

    const QString m_pageText;
    qsizetype m_currentPage = 0;
    qsizetype m_rowCount = 0;
};
