#pragma once

#include "ai/secrets/DetectedSecret.h"

#include <QList>

/// One entry for each table with a column of passwords, up to a hundred. Apart from the scanner, which counts a place
/// once: a token in a table would hide the rest.
QList<DetectedSecret> passwordTables(const QString& text);
