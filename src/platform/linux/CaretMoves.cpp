#include "platform/linux/CaretMoves.h"

#include "platform/KnownApplications.h"
#include "platform/KnownPages.h"
#include "platform/Workspace.h"

#include <algorithm>

CaretMoves::Time CaretMoves::lastMoveIn(const Application& application) const
{
    using enum ApplicationKind;
    const bool hasOnlyOneText = hasSingleText(application);
    const bool hasFields = (!hasOnlyOneText || application.kind == mail) && application.kind != notes;
    Time last = std::max(textClick, caretKey);
    if (!hasOnlyOneText)
        last = std::max(last, otherClick);
    if (hasFields) // after returning with a click, the user may type in another field, such as an email's subject
        last = std::max({last, fieldSwitch, usedActivatingClick});
    // Some pages with messages have a field for each person.
    const ApplicationKind page = kindOfPage(application, Workspace::shared().windowTitle(application));
    if (page == message || page == slack)
        last = std::max(last, activatingClick);
    return last;
}
