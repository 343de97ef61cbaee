#pragma once

#include "platform/Pasteboard.h"

#include <stop_token>

/// What the user had copied before Quorin needed the clipboard to paste text. They get it back soon afterward.
class UsersCopy
{
public:
    using Clock = std::chrono::steady_clock;

    static UsersCopy& shared();

    /// The copy in all formats, even while a pasted text is on the clipboard. Empty if its program doesn't answer.
    Task<std::optional<Pasteboard::Contents>> contents();

    /// Restores the user's copy after Quorin has copied something for itself.
    Task<> restore(Pasteboard::Contents copied);

    /// Call this before text replaces the copy. It only has to wait for another program if something was copied since
    /// `contents`.
    Task<> remember();
    /// Call this after pressing the keys that paste text. `ordered` is when that was. The copy is restored once the
    /// application no longer seems to need the text. If something else was copied in the meantime, that stays. A
    /// password isn't restored.
    void giveBackBehind(const QString& pasted, Clock::time_point ordered);

private:
    struct Copy
    {
        std::optional<Pasteboard::Contents> contents;
        int change = -1; ///< the clipboard's change count when it got this copy or the pasted text
        QString pasted;
    };

    Task<> giveBack(Clock::time_point ordered, std::stop_token replaced);
    /// Whether the pasted text is still on the clipboard. A clipboard manager may own it now, because some take over
    /// everything that is copied.
    Task<bool> isPastedThere() const;

    Copy m_copy;
    std::stop_source m_replaced;
};
