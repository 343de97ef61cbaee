#pragma once

#include <QString>

namespace QuotedMail {
/// Removes quoted lines, and the lines that say who wrote a quoted or forwarded email and when.
QString removedFrom(QString text);
} // namespace QuotedMail
