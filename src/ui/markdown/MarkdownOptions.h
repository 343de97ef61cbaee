#pragma once

/// How one window shows Markdown.
struct MarkdownOptions
{
    /// Of body text, in pixels; headings, code and distances follow from it.
    int textSize = 14;
    /// Without it, only headings, top-level bullets, bold text and code are set; everything else is shown as typed.
    bool isRich = true;

    bool operator==(const MarkdownOptions&) const = default;
};
