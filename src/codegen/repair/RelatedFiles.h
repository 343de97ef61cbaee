#pragma once

#include "codegen/ProjectPart.h"

/// What a model should see to repair a file, as shortened texts by their paths: up to six of the part's own files that
/// it imports, and for a screen the models, up to eight files in all.
QMap<QString, QString> getRelatedFiles(const QString& path, const ProjectPart& part);

/// Other files call into these, so a prompt shows more of them.
bool isModelOrService(const QString& path);

/// The text up to so many characters; a comment tells when there is more.
QString excerpt(const QString& text, qsizetype limit);
