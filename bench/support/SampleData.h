#pragma once

#include "chat/ChatConversation.h"

/// Data of typical size, for measuring what grows with it. Each item differs by its number.
namespace SampleData {
/// Four questions with answers.
ChatConversation chat(int number);

/// Adds the emails from `begin` up to `end` to a Maildir. Every sender has the address "sNUMBER@example.com".
void writeEmails(const QString& maildir, int begin, int end);

/// About six passages of text.
QByteArray note(int number);
} // namespace SampleData
