#pragma once

#include "platform/Pasteboard.h"

#include <stop_token>

/// What the user had copied. They have it again soon after a text has been pasted in its place.
class UsersCopy
{
public:
    using Clock = std::chrono::steady_clock;

    static UsersCopy& shared();

    /// In every format, also while a pasted text lies there. Nothing when whoever copied it doesn't answer.
    Task<std::optional<Pasteboard::Contents>> contents();

    /// Puts that back, of which a copy for Quorin has taken the place.
    Task<> restore(Pasteboard::Contents copied);

    /// Before a text takes its place. Waits for nobody unless something was copied since `contents`.
    Task<> remember();
    /// That text, which was set last, has been pasted, as was ordered at that moment. The copy comes back once the
    /// application seems to need the text no more. What was copied by then stays, and a password doesn't come back.
    void giveBackBehind(const QString& pasted, Clock::time_point ordered);

private:
    struct Copy
    {
        std::optional<Pasteboard::Contents> contents;
        int change = -1; ///< of the pasteboard, which has held this since then, or the pasted text
        QString pasted;
    };

    Task<> giveBack(Clock::time_point ordered, std::stop_token replaced);
    /// Whether the pasted text lies there, maybe by way of a clipboard manager, which takes over what it sees.
    Task<bool> isPastedThere() const;

    Copy m_copy;
    std::stop_source m_replaced;
};
