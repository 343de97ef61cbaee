#pragma once

#include "ui/table/PageBar.h"

class Spinner;

/// The bar under the audit log, whose entries take a while to count.
class PagingBar : public PageBar
{
    Q_OBJECT

public:
    PagingBar();

    /// Goes to the first page of a list whose length isn't known yet.
    void rewind() { setRowCount(0); }
    void showBusy();
    /// Ends `showBusy`.
    void showCount(qsizetype count, bool isFiltered);

private:
    Spinner* const m_spinner;
};
