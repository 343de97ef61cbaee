#pragma once

#include <QString>
#include <source_location>

/// Writes a line to the system log. The category is the caller's area: "quorin.chat" for src/chat. Log events, sizes,
/// and identifiers, but never keys, prompts, addresses, or the text of messages.
void logLine(const QString& line, std::source_location caller = std::source_location::current());
