#pragma once

#include "ai/secrets/DetectedSecret.h"
#include "base/Task.h"

#include <QList>

/// What must not leave the machine unasked: well-known secrets, those of the organisation's patterns, and the user's
/// own stored API keys, whatever their shape.
Task<QList<DetectedSecret>> secretsIn(QString text);
