#pragma once

#include "ai/AIService.h"

/// What a cloud model wrote, and why it stopped there.
struct CloudAnswer
{
    enum class End {
        finished,
        outputLimit, ///< it would have gone on
        withheld,    ///< the vendor's filter or a failure ended it, so what is there isn't the answer
        unreadable,  ///< what came isn't an answer of this vendor
    };

    AIReply reply;
    End end = End::finished;
};
