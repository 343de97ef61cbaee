#pragma once

#include "platform/Pasteboard.h"

#include <stop_token>

/// What the user had copied before Quorin needed the clipboard to paste text. They get it back soon afterward.
class SavedClipboard
{
public:
    using Clock = std::chrono::steady_clock;

    static SavedClipboard& shared();

    /// The copy in all formats, even while pasted text is on the clipboard. Empty if its program doesn't respond.
    Task<std::optional<Pasteboard::Contents>> contents();

    /// Restores the user's copy after Quorin has copied something for itself.
    Task<> restore(Pasteboard::Contents copied);

    /// Call this before putting text on the clipboard. It only has to wait for another program if something has been
    /// copied since the last call to `contents`.
    /// Returns the user's copy. It's empty if it may be a password, or if its program doesn't respond.
    Task<Pasteboard::Contents> remember();
    /// Call this after text was pasted, with the time when the keys were pressed. The user's copy is restored once the
    /// application no longer seems to need the text. If something else has been copied in the meantime, that stays.
    void restoreAfterPaste(const QString& pasted, Clock::time_point pressed, Pasteboard::Contents userCopy);

private:
    struct Copy
    {
        std::optional<Pasteboard::Contents> contents;
        int change = -1; ///< the clipboard's change count right after this copy, or the pasted text, was put there
        QString pasted;
    };

    Task<> restoreLater(Clock::time_point pressed, std::stop_token replaced);
    /// Whether the pasted text is still on the clipboard. A clipboard manager may own it now, because some take over
    /// everything that is copied.
    Task<bool> isStillOnClipboard() const;

    Copy m_copy;
    std::stop_source m_restoring;
};
