#pragma once

#include "codegen/ProjectPart.h"

/// What a model should see to repair a file: shortened texts by path, at most eight. They're the first six files that
/// it uses and, for a screen, the models.
QMap<QString, QString> getRelatedFiles(const QString& path, const QStringList& used, const ProjectPart& part);
