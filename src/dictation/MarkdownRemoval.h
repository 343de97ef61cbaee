#pragma once

#include "ai/prompts/FormattingContext.h"
#include "dictation/Transcript.h"

/// Removes the marks of headings and bold text if the text is for a document or an email, where they'd be visible. They
/// stay if the user's own words or the selected text have such marks, and wherever Markdown may be meant: in code,
/// notes, chats, Markdown files, and unknown web pages. A table keeps them, too, because it's pasted with its
/// formatting.
QString withoutMarkdown(const QString& text, const Transcript& transcript, const FormattingContext& context);
