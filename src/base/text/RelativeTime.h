#pragma once

#include <QDateTime>

enum class RelativeTimeStyle {
    alone,      ///< "Now", "5 min. ago"
    inSentence, ///< "now", "5 minutes ago"
};

/// How long ago something was, in the user's language. A time in the future counts as now.
QString relativeTime(const QDateTime& then, const QDateTime& now, RelativeTimeStyle style = RelativeTimeStyle::alone);
