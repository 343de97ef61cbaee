#pragma once

#include "codegen/files/plan/PlannedFile.h"

#include <QList>

/// Returns a lower number for files that other files build on. Schemas come first, then manifests, models, and so on,
/// up to components.
int filePriority(const QString& path);

/// Files of the same priority keep their order. `prefix` is added to each path before it's rated.
QList<PlannedFile> sortedByPriority(const QList<PlannedFile>& files, const QString& prefix = {});
