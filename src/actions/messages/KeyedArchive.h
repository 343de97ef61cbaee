#pragma once

#include <optional>
#include <QString>

/// Objects archived by key in a binary property list, as some message bodies are.
namespace KeyedArchive {
/// The text of the attributed string at the archive's top, the first that isn't blank. Nothing when the bytes are no
/// such archive or hold no attributed string. Any bytes are safe to pass.
std::optional<QString> attributedText(QByteArrayView archive);
} // namespace KeyedArchive
