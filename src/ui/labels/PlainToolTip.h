#pragma once

#include <QString>

/// A text from outside as a tool tip, which would otherwise take what looks like HTML for that.
inline QString plainToolTip(const QString& text)
{
    return text.isEmpty() ? text : QStringLiteral("<p style='white-space: pre-wrap'>%1</p>").arg(text.toHtmlEscaped());
}
