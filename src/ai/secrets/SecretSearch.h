#pragma once

#include "ai/secrets/DetectedSecret.h"
#include "base/Task.h"

#include <QList>

/// Well-known secrets and those of the organisation's patterns. May run on a worker.
QList<DetectedSecret> secretsByShape(const QString& text);

/// What must not leave the machine unasked: those, and the user's own stored API keys, whatever their shape.
Task<QList<DetectedSecret>> secretsIn(QString text);
