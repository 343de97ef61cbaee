#pragma once

#include "ai/AIService.h"

/// What a cloud model wrote, and why it stopped.
struct CloudAnswer
{
    enum class End {
        finished,
        outputLimit, ///< the model would have written more
        withheld,    ///< the vendor's filter or a failure stopped it, so the text isn't the answer
        unreadable,  ///< the response isn't in this vendor's format
    };

    AIReply reply;
    End end = End::finished;
};
