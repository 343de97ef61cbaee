#pragma once

#include "base/Task.h"
#include "dictation/Transcript.h"
#include "dictation/UnpastedTexts.h"
#include "platform/Workspace.h"

// The functions below check whether text can still be pasted where the user wanted it.

/// Uses the window that a text is for, and then brings the user back to where they're working now.
class Visit
{
public:
    explicit Visit(const Transcript& transcript)
        : m_target(transcript.target), m_requestWindow(transcript.attention.window()), m_front(Attention::userWindow()),
          m_desktop(Workspace::shared().desktop())
    {
    }
    ~Visit() { Attention::setUserWindow({}); }

    /// Returns false if the window can't be used. If the screen is locked, the keys would end up in the password field.
    Task<bool> begin() const;
    /// Does nothing if the user was in that window, or where they made their request.
    Task<> end() const;

private:
    std::optional<Application> m_target;
    quint32 m_requestWindow;
    std::optional<Application> m_front;
    std::optional<quint32> m_desktop; ///< may be an empty desktop, where no window is active
};

/// When the user last moved the cursor in this window. In a messaging app, they may also have opened another
/// conversation from elsewhere.
std::chrono::steady_clock::time_point lastMoveAt(const Application& window, const QString& page);

/// Whether the cursor may no longer be where the text belongs: the user has done more in that window than type. In a
/// messaging app, they may also have opened another conversation from elsewhere, or the app has.
Task<bool> hasUserMoved(Transcript transcript, std::stop_token stop);

/// What prevents the text from being pasted, if anything. The selection that it should replace must still be there.
Task<std::optional<Obstacle>> obstacleTo(Transcript transcript, std::stop_token stop);

/// Whether the selected text is still there after pasting, because some programs read the clipboard even where nothing
/// can be changed. This activates the window for a moment, even if the user is working in another one. It doesn't check
/// code editors, because it wouldn't learn anything new there.
Task<bool> isStillSelected(Transcript transcript);
