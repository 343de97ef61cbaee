#pragma once

#include "dictation/requests/RequestError.h"

/// Thrown by a route that lacks what it needs, such as a selection, to hand the transcript back. Its phrase may have
/// been a part of an ordinary sentence, so the alert offers to format and paste that.
class MissingInputError : public RequestError
{
public:
    using RequestError::RequestError;

    static MissingInputError noText() { return {qtTrId("selection.noText.title"), qtTrId("selection.noText.message")}; }
    static MissingInputError noCode() { return {qtTrId("selection.noCode.title"), qtTrId("selection.noCode.message")}; }
};
