#pragma once

#include "platform/Application.h"

namespace ScreenContextMemoryExtractor {
/// Learns an application when its window has been in three prompts, and the language of the code in an editor.
void recordObservation(const Application& application, const QString& text);
} // namespace ScreenContextMemoryExtractor
