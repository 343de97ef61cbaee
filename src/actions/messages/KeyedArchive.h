#pragma once

#include <optional>
#include <QString>

/// Reads objects that were archived by key in a binary property list. Some messages are stored that way.
namespace KeyedArchive {
/// Returns the text of the attributed string at the top level of the archive, the first that isn't blank. Returns
/// nothing if there's none, or if this isn't such an archive. Safe for any input.
std::optional<QString> attributedText(QByteArrayView archive);
} // namespace KeyedArchive
