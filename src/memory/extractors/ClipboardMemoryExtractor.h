#pragma once

#include <QString>

namespace ClipboardMemoryExtractor {
/// Learns greeting and signature from prose that was copied in an application for writing, if the user wants that.
void extract(const QString& text, const QString& sourceAppBundleId);
} // namespace ClipboardMemoryExtractor
