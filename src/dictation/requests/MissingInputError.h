#pragma once

#include "dictation/requests/RequestError.h"

/// Thrown by a route to hand back the transcript if something is missing, such as selected text. The phrase that led to
/// the route may have been part of an ordinary sentence, so the alert offers to format and paste the words.
class MissingInputError : public RequestError
{
public:
    using RequestError::RequestError;

    static MissingInputError noText() { return {qtTrId("selection.noText.title"), qtTrId("selection.noText.message")}; }
    static MissingInputError noCode() { return {qtTrId("selection.noCode.title"), qtTrId("selection.noCode.message")}; }
};
