#pragma once

#include "codegen/repair/BuildResult.h"

#include <QRegularExpression>

/// The first ten different lines of a tool's output that tell of an error. The first group of `place` is their file.
QList<BuildError> firstErrors(const QString& output, bool (*isError)(const QString& line),
                              const QRegularExpression& place);
