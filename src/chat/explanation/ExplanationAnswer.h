#pragma once

#include <QString>

/// The parts of a reply that the explanation window shows.
struct ExplanationAnswer
{
    QString explanation;       ///< Markdown, never empty
    QString modifiedCode = {}; ///< empty if there's no changed code

    bool operator==(const ExplanationAnswer&) const = default;
};

/// Whether a follow-up question asks for changed code.
bool isCodeRequest(const QString& question);

/// Returns the reply without its reasoning, or a notice if nothing is left. If code was asked for, the largest code
/// block is separated from the text, which keeps the other blocks. `isProse` means that the largest block contains
/// revised text, such as an email.
ExplanationAnswer extractCodeAndExplanation(const QString& reply, bool isCodeRequest, bool isProse = false);
