#pragma once

#include "ai/secrets/DetectedSecret.h"

#include <QList>

/// Returns one entry for each table with a password column, up to a hundred. `SecretScanner` can't do this: it counts
/// each place in the text only once, so a token in a table would hide the rest of the table.
QList<DetectedSecret> passwordTables(const QString& text);
