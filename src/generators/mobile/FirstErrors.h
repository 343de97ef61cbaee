#pragma once

#include "codegen/repair/BuildResult.h"

#include <QRegularExpression>

/// The first ten different error lines in a tool's output. The first group of `place` is the file's path.
QList<BuildError> firstErrors(const QString& output, bool (*isError)(const QString& line),
                              const QRegularExpression& place);
