#pragma once

#include "ai/secrets/DetectedSecret.h"
#include "base/Task.h"

#include <QList>

/// Finds well-known secrets and those that match the organization's patterns. Can be called on a worker thread.
QList<DetectedSecret> secretsByPattern(const QString& text);

/// Finds everything that must not leave the computer without asking: the secrets above, and the user's own stored API
/// keys, whatever they look like.
Task<QList<DetectedSecret>> secretsIn(QString text);
