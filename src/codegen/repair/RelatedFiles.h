#pragma once

#include "codegen/ProjectPart.h"

/// What a model should see to repair a file: shortened contents by path, at most eight. These are the first six files
/// that the file uses and, for a screen, the models.
QMap<QString, QString> getRelatedFiles(const QString& path, const QStringList& used, const ProjectPart& part);
