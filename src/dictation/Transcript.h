#pragma once

#include "platform/Workspace.h"
#include "ui/windows/Attention.h"

#include <optional>

/// What the user said or typed for Quorin, and where they were then.
struct Transcript
{
    enum class Source { spoken, typed };
    enum class Purpose {
        unknown,
        text,
        finishedText, ///< to be pasted as it is
        question,     ///< about the selection
        request,
        action, ///< a request that a model takes for one about the user's mail, messages, or calendar
    };

    QString text;
    Source source = Source::spoken;
    std::optional<Application> target = {};
    QString page = {};      ///< the title that its window had
    QString selection = {}; ///< what was selected there; may be empty
    /// What is marked there later isn't meant, and no text replaces it.
    std::chrono::steady_clock::time_point since = std::chrono::steady_clock::now();
    Attention asked = {};
    Purpose purpose = Purpose::unknown; ///< known once the user or a model has said it

    /// Without words yet, for the window in front or for one that was there when the user began.
    static Transcript forTarget(std::optional<Application> target = Workspace::shared().frontmostApplication(),
                                const QString& selection = {});

    /// Routes look for their phrases with these two. Letter case doesn't count, nor do the commas, hyphens and quotes
    /// that a recogniser puts between spoken words.
    bool contains(QStringView phrase) const;
    bool startsWith(QStringView phrase) const;

    /// Whether it may be pasted without a model. Words that may only tell what to change in the selection never take
    /// its place.
    bool canStandAsHeard() const;

    /// Up to and with the first full stop, question or exclamation mark that ends a sentence; all of a text without
    /// one.
    QString firstSentence() const;
};
