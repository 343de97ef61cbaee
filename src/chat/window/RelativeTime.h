#pragma once

#include <QDateTime>

/// How long ago something was, in few words of the user's language: "5 min. ago", "yesterday".
QString relativeTime(const QDateTime& then, const QDateTime& now);
