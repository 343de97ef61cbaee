#pragma once

#include "ui/table/PageBar.h"

/// Which page of the facts is shown. Of its controls only those are visible that the number of facts gives a use.
class MemoryPageBar : public PageBar
{
public:
    MemoryPageBar();

    /// From a page that is gone it moves to the last one, without a signal.
    void setCount(qsizetype count);
};
