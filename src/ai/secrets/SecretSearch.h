#pragma once

#include "ai/secrets/DetectedSecret.h"
#include "base/Task.h"

#include <QList>

/// Finds well-known secrets and those that match the organization's patterns. Can be called on a worker thread.
QList<DetectedSecret> secretsByPattern(const QString& text);

/// The type of a word that has a line or a table cell to itself and looks like a password. That's how a password
/// arrives that a login page or a database program shows: they copy it like any other word.
inline const QString possiblePassword = QStringLiteral("Possible password");

/// Finds everything that must not leave the computer without asking: the secrets above, possible passwords, and the
/// user's own stored API keys, whatever they look like.
Task<QList<DetectedSecret>> secretsIn(QString text);
