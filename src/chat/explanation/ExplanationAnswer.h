#pragma once

#include <QString>

/// What one reply brings to the explanation window.
struct ExplanationAnswer
{
    QString explanation;       ///< Markdown, never empty
    QString modifiedCode = {}; ///< empty when there is none

    bool operator==(const ExplanationAnswer&) const = default;
};

/// Whether a follow-up question asks for changed code.
bool isCodeRequest(const QString& question);

/// The reply without its reasoning; a notice when nothing is left. For a code request its largest block of code moves
/// out of the text, and all others stay where they are. `isProse`: the block is a changed text, such as a mail.
ExplanationAnswer extractCodeAndExplanation(const QString& reply, bool isCodeRequest, bool isProse = false);
