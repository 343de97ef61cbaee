/*
 * Answers when a window last got input and what text precedes its cursor, from the times and text
 * state that its note methods have stored.
 */
#include "platform/linux/activity/WindowActivity.h"

#include "platform/KnownApplications.h"
#include "platform/Pasteboard.h"

#include <algorithm>

WindowActivity::TimePoint WindowActivity::lastInput(const Application& application) const
{
    return std::max(m_lastKey, application.kind == ApplicationKind::terminal ? m_lastShortcut : m_lastClick);
}

TextEnd WindowActivity::textBefore(const Application& application) const
{
    if (application.kind == ApplicationKind::terminal)
        return {};
    if (!m_hasMoved)
        return lastText;
    // In a word processor, a click is usually on a tool or after other text.
    const bool isDocument = application.kind == ApplicationKind::other && hasSingleText(application);
    // After a move, other kinds of applications are assumed to need no space.
    return TextEnd(isDocument && lastText.needsSpace());
}

Task<> readPaste(std::function<WindowActivity&()> activity)
{
    const auto pasted = activity().lastKey();
    const QString text = (co_await Pasteboard::shared().copiedText()).text;
    // A different time means that the user typed while the clipboard was read, so `lastText`
    // already describes newer text. `activity` is called again because the wait may have
    // invalidated the earlier reference.
    if (activity().lastKey() == pasted)
        activity().lastText.paste(text);
}
