/*
 * Gives the same lines for any picture, after a short wait.
 */
#pragma once

#include "base/Error.h"
#include "platform/TextRecognizer.h"

struct ScriptedTextRecognizer : TextRecognizer
{
    std::optional<QStringList> lines; ///< empty if the recognizer has no language data

    Task<bool> isAvailable() override { co_return lines.has_value(); }

    Task<QStringList> recognize(QImage, std::stop_token) override
    {
        // Copied before the wait, so a test can change `lines` meanwhile without affecting a call
        // that's under way.
        const std::optional<QStringList> currentLines = lines;
        co_await sleepFor(1ms);
        if (!currentLines)
            throw Error(QStringLiteral("no data"));
        co_return *currentLines;
    }
};
