#pragma once

#include <QString>

namespace QuotedMail {
/// The text without its quoted lines, and without those that say who wrote a quoted or forwarded mail and when.
QString removedFrom(QString text);
} // namespace QuotedMail
