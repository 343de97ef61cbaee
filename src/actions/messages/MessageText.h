#pragma once

#include <optional>
#include <QDateTime>

namespace MessageText {
/// The text of a message that is stored only as an archived attributed string; nothing when it has none.
std::optional<QString> decodeAttributedBody(const QByteArray& archive);

/// "Today 9:05 AM", "Monday 9:05 AM" or "Jan 3, 9:05 AM" for a local time "yyyy-MM-dd HH:mm:ss"; other texts stay.
QString formatRelativeDate(const QString& text, const QDateTime& now = QDateTime::currentDateTime());
} // namespace MessageText
