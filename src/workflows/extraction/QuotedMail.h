#pragma once

#include <QString>

namespace QuotedMail {
/// Returns the text without quoted lines, and without the lines that say who wrote a quoted or forwarded email and
/// when.
QString withoutQuotes(QString text);
} // namespace QuotedMail
