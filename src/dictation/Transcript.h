#pragma once

#include "platform/Selection.h"
#include "platform/TextEnd.h"
#include "platform/Workspace.h"
#include "ui/windows/Attention.h"

#include <optional>

/// What the user said or typed for Quorin, and where they were at that time.
struct Transcript
{
    enum class Source { spoken, typed };
    enum class Purpose {
        unknown,
        text,
        finishedText, ///< should be pasted unchanged
        question,     ///< about the selected text
        request,
        action, ///< a model thinks that the request is about the user's email, messages, or calendar
    };

    QString text;
    Source source = Source::spoken;
    std::optional<Application> target = {};
    QString page = {};         ///< the title of the target's window when the user began
    Selection selection = {};  ///< what was selected in the target
    QString instructions = {}; ///< the prompt of the user's own command, if they used one
    /// Text that is selected after this time isn't part of the request, and must not be replaced.
    std::chrono::steady_clock::time_point since = std::chrono::steady_clock::now();
    std::chrono::steady_clock::time_point lastMove = {}; ///< before the user began. See `lastMoveAt`.
    TextEnd textBefore = {};                             ///< what was before the cursor when the user began
    Attention attention = {};
    Purpose purpose = Purpose::unknown; ///< known once the user or a model has decided what the words are for

    /// A transcript without words, for the active window or for the one that was active when the user began.
    static Transcript forTarget(std::optional<Application> target = Workspace::shared().frontmostApplication(),
                                const Selection& selection = {});

    /// Routes use this to look for phrases. Case doesn't matter, and neither do the commas, hyphens, and quotation
    /// marks that a speech recognizer adds.
    bool contains(QStringView phrase) const;

    /// Whether these are spoken words that nobody has called a request.
    bool mayBeText() const { return source == Source::spoken && purpose != Purpose::request; }
    bool isForTerminal() const { return target && target->kind == ApplicationKind::terminal; }
    /// Whether the words may be pasted without a model. If they may be a request to change the selected text, they must
    /// not replace it.
    bool canPasteVerbatim() const;

    /// Everything up to the first punctuation mark that ends a sentence, or the whole text if there's none.
    QString firstSentence() const;
};
