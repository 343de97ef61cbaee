#pragma once

#include "platform/Application.h"

namespace ScreenContextMemoryExtractor {
/// Learns an application when its window has been in a prompt three times, and the language that an editor shows.
void recordObservation(const Application& application, const QString& text);
} // namespace ScreenContextMemoryExtractor
