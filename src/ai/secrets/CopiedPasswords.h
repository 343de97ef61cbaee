#pragma once

#include "ai/secrets/DetectedSecret.h"

#include <QList>

/// The passwords that the user has copied since Quorin started. They count as secrets wherever they show up, because
/// many look like any other word. Only their hashes are kept.
namespace CopiedPasswords {
/// Whether copied text could be a password: it's a single word, but not an address or a link.
bool isPossible(const QString& text);

/// Remembers each line of a text from a place for passwords. Ignores what would also match ordinary text, such as a
/// user's name.
void add(const QString& text);

/// Finds the remembered passwords.
QList<DetectedSecret> in(const QString& text);
} // namespace CopiedPasswords
