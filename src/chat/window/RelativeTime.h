#pragma once

#include <QDateTime>

/// How long ago something was, in few words of the user's language: "now", "5 min. ago".
QString relativeTime(const QDateTime& then, const QDateTime& now);
