#pragma once

#include <QString>
#include <source_location>

/// Writes one line to the system log, in the category of the area whose code calls: "quorin.chat" for src/chat.
/// A line names events, sizes and identifiers, never keys, message texts, prompts or addresses.
void logLine(const QString& line, std::source_location caller = std::source_location::current());
