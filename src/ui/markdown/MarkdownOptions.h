#pragma once

/// How a window displays Markdown.
struct MarkdownOptions
{
    /// The size of body text, in pixels. The sizes of headings, code, and gaps depend on it.
    int textSize = 14;
    /// If false, only headings, top-level bullets, bold text, and code are formatted. Everything else is shown as
    /// typed.
    bool isRich = true;

    bool operator==(const MarkdownOptions&) const = default;
};
