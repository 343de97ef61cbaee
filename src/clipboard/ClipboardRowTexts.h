#pragma once

#include "clipboard/ClipboardItem.h"

/// The text shown in an entry's row.
namespace ClipboardRowTexts {
/// The first two lines joined into one, up to 120 characters. Huge entries don't take longer.
QString preview(const QString& content);

/// Where and when the text was copied: "Firefox — 5 min ago".
QString subtitle(const ClipboardItem& item);

QString relativeTimeString(const QDateTime& date, const QDateTime& now = QDateTime::currentDateTimeUtc());
} // namespace ClipboardRowTexts
