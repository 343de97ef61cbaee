#pragma once

#include "platform/Application.h"

#include <optional>

/// What the user said or typed for Quorin, and where they were then.
struct Transcript
{
    enum class Source { spoken, typed };

    QString text;
    Source source = Source::spoken;
    std::optional<Application> target = {};
    QString selection = {}; ///< what was selected there; may be empty
};
