#pragma once

#include "codegen/ProjectPart.h"

/// What a model should see to repair a file, as shortened texts by their paths: the first six of those that it uses,
/// and for a screen the models, up to eight files in all.
QMap<QString, QString> getRelatedFiles(const QString& path, const QStringList& used, const ProjectPart& part);
