#pragma once

#include "ai/secrets/DetectedSecret.h"

#include <QList>

/// Returns one entry for each table with a password column, up to a hundred. This is separate from the scanner, which
/// counts each place in the text once: there, a token in a table would hide the rest of the table.
QList<DetectedSecret> passwordTables(const QString& text);
