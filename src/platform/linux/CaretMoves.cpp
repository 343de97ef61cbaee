#include "platform/linux/CaretMoves.h"

#include "platform/KnownApplications.h"
#include "platform/KnownPages.h"
#include "platform/Workspace.h"

#include <algorithm>

namespace {
/// Whether the program has opened this window before its others. Newer windows have larger numbers.
bool isMainWindow(const Application& application)
{
    return std::ranges::none_of(Workspace::shared().shownApplications(), [&](const Application& other) {
        return other.processId == application.processId && other.window < application.window;
    });
}
} // namespace

CaretMoves::Time CaretMoves::lastMoveIn(const Application& application) const
{
    using enum ApplicationKind;
    if (application.kind == terminal) // a click into its text doesn't move the cursor
        return std::max(otherClick, tabSwitch);
    const bool isMail = application.kind == mail;
    const QString title = Workspace::shared().windowTitle(application);
    // In the main window of a mail program, a click may open another email, with a reply below it. In a text editor
    // whose title is only its own name, it may open another note.
    const bool hasOnlyOneText =
        hasSingleText(application) && !(isMail && isMainWindow(application)) && title != application.name;
    const bool hasFields = (!hasSingleText(application) || isMail) && application.kind != notes;
    Time last = std::max(textClick, caretKey);
    if (!hasOnlyOneText)
        last = std::max(last, otherClick);
    // Many programs have the same title for all notes or tabs, so it doesn't show whether the user has come back. A
    // browser's title does.
    if (!hasOnlyOneText && !isBrowser(application))
        last = std::max(last, tabSwitch);
    if (hasFields) // after returning with a click, the user may type in another field, such as an email's subject
        last = std::max({last, fieldSwitch, underlinedLetter, usedActivatingClick});
    // Some pages with messages have a field for each person.
    const ApplicationKind page = kindOfPage(application, title);
    if (isBrowser(application) && (page == message || page == slack))
        last = std::max(last, activatingClick);
    return last;
}
