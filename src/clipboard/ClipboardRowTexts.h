#pragma once

#include "clipboard/ClipboardItem.h"

/// What a row of the history says about its entry.
namespace ClipboardRowTexts {
/// The first two lines as one, cut after 120 characters. Takes no longer for a huge text.
QString preview(const QString& content);

/// Where it was copied and when: "Firefox — 5 min ago".
QString subtitle(const ClipboardItem& item);

QString relativeTimeString(const QDateTime& date, const QDateTime& now = QDateTime::currentDateTimeUtc());
} // namespace ClipboardRowTexts
