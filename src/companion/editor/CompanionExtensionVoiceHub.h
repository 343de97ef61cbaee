#pragma once

#include "base/Task.h"

#include <optional>

/// Passes dictated text to the editor, which polls for it. Only one poll waits at a time; a newer one ends the older
/// one.
class CompanionExtensionVoiceHub
{
public:
    struct VoiceResult
    {
        QString text;
        /// Call this to say whether the text reached the editor, because the dictation waits for that.
        FirstEvent confirm;
    };

    static CompanionExtensionVoiceHub& shared();

    /// Returns nothing if the time runs out, a stop is requested, or a newer poll takes over.
    Task<std::optional<VoiceResult>> awaitVoiceResult(std::chrono::milliseconds timeout, std::stop_token stop);

    /// Returns true if the target is the editor and its poll has received the text. Otherwise, the caller has to paste
    /// it.
    Task<bool> routeIfPossible(QString text, QString targetBundleID);

private:
    struct Waiter
    {
        std::stop_source end;
        std::optional<VoiceResult> result;
    };

    Waiter* m_waiter = nullptr; ///< owned by the poll's coroutine
};
