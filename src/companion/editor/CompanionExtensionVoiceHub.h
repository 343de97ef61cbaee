#pragma once

#include "base/Task.h"

#include <optional>

/// Where a dictation meets the editor's poll. One poll waits at a time; a newer one ends the older.
class CompanionExtensionVoiceHub
{
public:
    struct VoiceResult
    {
        QString text;
        /// Must be called, with whether the text reached the editor: the dictation waits for it.
        FirstEvent confirm;
    };

    static CompanionExtensionVoiceHub& shared();

    /// Nothing when the time ran out, the stop came, or a newer poll took over.
    Task<std::optional<VoiceResult>> awaitVoiceResult(std::chrono::milliseconds timeout, std::stop_token stop);

    /// True when the target is the editor and the text was sent to its poll. Otherwise it is the caller's to paste.
    Task<bool> routeIfPossible(QString text, QString targetBundleID);

private:
    struct Waiter
    {
        std::stop_source end;
        std::optional<VoiceResult> result;
    };

    Waiter* m_waiter = nullptr; ///< lives in the poll's coroutine
};
