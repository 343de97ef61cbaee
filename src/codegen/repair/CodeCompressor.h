#pragma once

#include <QString>

namespace CodeCompressor {
/// Shortens code for a prompt: removes lines with nothing but comments, and repeated blank lines.
QString compressForContext(const QString& code);
} // namespace CodeCompressor
