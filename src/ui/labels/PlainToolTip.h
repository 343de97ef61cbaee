#pragma once

#include <QString>

/// Prepares text from outside for a tooltip, which would otherwise interpret anything that looks like HTML.
inline QString plainToolTip(const QString& text)
{
    return text.isEmpty() ? text : QStringLiteral("<p style='white-space: pre-wrap'>%1</p>").arg(text.toHtmlEscaped());
}
