#pragma once

#include "ai/secrets/DetectedSecret.h"
#include "base/Task.h"

#include <QList>

/// Finds secrets by what they look like and by the names beside them, including those that match the organization's
/// patterns. Can be called on a worker thread.
QList<DetectedSecret> secretsByPattern(const QString& text);

/// Finds everything that must not leave the computer without asking: the secrets above, and the user's own stored API
/// keys, whatever they look like.
Task<QList<DetectedSecret>> secretsIn(QString text);

/// For text that's left out without asking the user, such as learned facts, passages from files, and text on the
/// screen. A mention of passwords or a random-looking word is enough, because text recognition and splitting a file can
/// damage what the search above would find.
bool mayHaveSecret(const QString& text);
