#pragma once

#include <optional>
#include <QString>

/// Reads NSKeyedArchiver data, the format in which some messages are stored.
namespace KeyedArchive {
/// Returns the text of the first attributed string at the top level of the archive that isn't blank. Returns nothing if
/// there's none, or if the data isn't such an archive. Safe for any input.
std::optional<QString> attributedText(QByteArrayView archive);
} // namespace KeyedArchive
