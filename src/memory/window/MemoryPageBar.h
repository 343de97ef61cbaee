#pragma once

#include "ui/table/PageBar.h"

/// Selects the page of facts to show. Only shows the controls that this number of facts needs.
class MemoryPageBar : public PageBar
{
public:
    MemoryPageBar();

    /// If the current page no longer exists, switches to the last one without sending a signal.
    void setCount(qsizetype count);
};
