#pragma once

#include <optional>
#include <QDateTime>

namespace MessageText {
/// Returns the text of a message that is only stored as an archived attributed string. Empty if there's no text.
std::optional<QString> decodeAttributedBody(const QByteArray& archive);

/// Turns a local time like "yyyy-MM-dd HH:mm:ss" into "Today 9:05 AM", "Monday 9:05 AM", or "Jan 3, 9:05 AM". Any other
/// text is returned unchanged.
QString formatRelativeDate(const QString& text, const QDateTime& now = QDateTime::currentDateTime());
} // namespace MessageText
