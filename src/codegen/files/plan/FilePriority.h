#pragma once

#include "codegen/files/plan/PlannedFile.h"

#include <QList>

/// Lower for what other files build on: schemas, manifests, models, routes, and so on to the entry of an app.
int filePriority(const QString& path);

/// Files of the same priority keep their order. They are judged with `prefix` before their paths.
QList<PlannedFile> sortedByPriority(const QList<PlannedFile>& files, const QString& prefix = {});
