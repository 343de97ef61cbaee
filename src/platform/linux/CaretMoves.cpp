#include "platform/linux/CaretMoves.h"

#include "platform/KnownApplications.h"

#include <algorithm>

CaretMoves::Time CaretMoves::placed(const Application& application) const
{
    using enum ApplicationKind;
    const bool isOneText = isForOneText(application);
    const bool hasFields = (!isOneText || application.kind == mail) && application.kind != notes;
    Time last = std::max(inText, key);
    if (!isOneText)
        last = std::max(last, click);
    if (hasFields) // who comes back by a click and types may fill in another one: a mail's subject
        last = std::max({last, tab, field});
    return last;
}
