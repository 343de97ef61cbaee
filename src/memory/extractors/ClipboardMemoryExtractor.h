#pragma once

#include <QString>

namespace ClipboardMemoryExtractor {
/// Learns the user's greeting and signature from text that was copied in a writing app, if the user has allowed that.
void extract(const QString& text, const QString& sourceAppBundleId);
} // namespace ClipboardMemoryExtractor
