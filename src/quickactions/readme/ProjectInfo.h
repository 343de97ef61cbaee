#pragma once

#include "quickactions/readme/ProjectKinds.h"

#include <optional>
#include <stop_token>

/// What a model is told of a project. Paths are relative to its folder, and every list is sorted.
struct ProjectInfo
{
    QString name;
    QString projectType = QStringLiteral("Unknown");
    QString primaryLanguage = QStringLiteral("Unknown");
    ExtensionCounts fileExtensions = {};
    QStringList keyFiles = {};
    QStringList topLevelDirectories = {};
    QMap<QString, QString> configContents = {};    ///< the beginning of each manifest, by its name in lower case
    QMap<QString, QString> sourceCodeSamples = {}; ///< the beginnings of up to five entry points
    std::optional<QString> existingReadme = {};    ///< its beginning
};

/// Blocks. Leaves out what is hidden, built or installed, what can't be read, and every link. After a stop the result
/// is incomplete.
ProjectInfo analyzeProject(const QString& folder, const std::stop_token& stop = {});
