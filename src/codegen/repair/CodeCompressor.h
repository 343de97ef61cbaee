#pragma once

#include <QString>

namespace CodeCompressor {
/// The code for a prompt: without lines that hold only comments, and with single blank lines. Other lines stay whole.
QString compressForContext(const QString& code);
} // namespace CodeCompressor
