#include "platform/linux/activity/WindowActivity.h"

#include "platform/KnownApplications.h"
#include "platform/Pasteboard.h"

bool WindowActivity::isAfterWord(const Application& application) const
{
    // In a terminal, a letter may be a command, such as "i" in Vim.
    if (application.kind == ApplicationKind::terminal)
        return false;
    // In a word processor, a click is usually on a tool or after other text.
    const bool isDocument = application.kind == ApplicationKind::other && hasSingleText(application);
    return lastText.needsSpace() && (isDocument || !hasMoved);
}

Task<> readPaste(std::function<WindowActivity&()> activity)
{
    const auto pasted = activity().lastInput;
    const QString text = (co_await Pasteboard::shared().copiedText()).text;
    if (activity().lastInput == pasted)
        activity().lastText.paste(text);
}
