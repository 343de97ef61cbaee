#pragma once

#include <QString>

/// Writes one line to the system log, for example "[Quorin] Failed to save conversation".
/// A line names events, sizes and identifiers, never keys, message texts, prompts or addresses.
void logLine(const QString& line);
