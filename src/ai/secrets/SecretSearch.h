#pragma once

#include "ai/secrets/DetectedSecret.h"
#include "base/Task.h"

#include <QList>

/// Finds well-known secrets and those that match the organization's patterns. Can be called on a worker thread.
QList<DetectedSecret> secretsByPattern(const QString& text);

/// The type of a word that looks like a password and has a line or a table cell to itself, or shares it only with a
/// user: "admin / …", "login: root …". That's how a password arrives that a login page or a database program shows:
/// they copy it like any other word.
inline const QString possiblePassword = QStringLiteral("Possible password");

/// Finds these words. Can be called on a worker thread.
QList<DetectedSecret> possiblePasswords(QString text);

/// Finds everything that must not leave the computer without asking: the secrets above, possible passwords, passwords
/// that the user has copied, and the user's own stored API keys, whatever they look like.
Task<QList<DetectedSecret>> secretsIn(QString text);

/// Whether background text may contain a secret. The user isn't asked about such text, so every word that could be a
/// password counts.
bool mayHaveSecret(const QString& text);

/// The same for text that was read from a picture of a window. Half of all secrets are recognized with an extra space
/// or a wrong letter. `secretsIn` then misses them, because its patterns are exact, but people can still read them.
/// Windows also show the names of products and functions, so a word that could be either only counts if the text
/// mentions passwords.
bool windowMayHaveSecret(const QString& text);
