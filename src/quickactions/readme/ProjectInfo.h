#pragma once

#include "quickactions/readme/ProjectKinds.h"

#include <optional>
#include <stop_token>

/// What the model is told about a project. Paths are relative to its folder, and all lists are sorted.
struct ProjectInfo
{
    QString name;
    QString projectType = QStringLiteral("Unknown");
    QString primaryLanguage = QStringLiteral("Unknown");
    ExtensionCounts fileExtensions = {};
    QStringList keyFiles = {};
    QStringList topLevelDirectories = {};
    QMap<QString, QString> configContents = {};    ///< the beginning of each manifest, by its lowercase name
    QMap<QString, QString> sourceCodeSamples = {}; ///< the beginnings of up to five entry points
    std::optional<QString> existingReadme = {};    ///< the beginning of the README, if there is one
};

/// Leaves out hidden files, build results, installed packages, links, and anything that can't be read. Blocks. After a
/// stop, the result is incomplete.
ProjectInfo analyzeProject(const QString& folder, const std::stop_token& stop = {});
