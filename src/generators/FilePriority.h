#pragma once

#include "codegen/files/plan/PlannedFile.h"

#include <QList>

/// Lower for what the other files of a backend or frontend build on: schemas, manifests, models, and so on to
/// components.
int filePriority(const QString& path);

/// Files of the same priority keep their order. They are judged with `prefix` before their paths.
QList<PlannedFile> sortedByPriority(const QList<PlannedFile>& files, const QString& prefix = {});
