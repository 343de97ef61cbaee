#pragma once

#include "ui/table/PageBar.h"

class Spinner;

/// The bar below the audit log. Counting its entries takes a while, so it also has a busy state.
class PagingBar : public PageBar
{
    Q_OBJECT

public:
    PagingBar();

    /// Goes to the first page of a list whose length isn't known yet.
    void rewind() { setRowCount(0); }
    void showBusy();
    /// Shows how many entries there are, and ends the busy state.
    void showCount(qsizetype count, bool isFiltered);

private:
    Spinner* const m_spinner;
};
