#pragma once

#include "codegen/files/plan/PlannedFile.h"
#include "codegen/repair/BuildResult.h"

#include <memory>
#include <optional>
#include <QMap>

class Stack;

/// A folder of the project and the stack that it is made with. A project with a backend and a frontend has two.
/// Its own files are those that the run wrote or its scaffold made: no others are replaced, read or repaired.
/// All paths are relative to the folder.
struct ProjectPart
{
    std::shared_ptr<Stack> stack = {};
    QString folder = {};
    QList<PlannedFile> plan = {};
    QStringList suggested = {}; ///< the model's file list, with those of earlier orders
    QStringList kept = {}; ///< planned files that stay as they are; after their turn those that somebody has edited
    QMap<QString, QString> texts = {};   ///< of the files written so far, by their paths
    QMap<QString, QString> remarks = {}; ///< on the last replies that couldn't repair these files
    QStringList scaffoldFiles = {};
    bool isCheckable = true; ///< this machine has the tools
    BuildResult::Outcome outcome = BuildResult::Outcome::notChecked;
    std::optional<BuildResult> lastCheck = {}; ///< as long as no file has changed since

    bool owns(const QString& path) const;
    /// The text of one of its own files; empty for any other path. Throws a FileError when a scaffold's file is gone.
    QString text(const QString& path) const;
    /// The plan's entry; a file that wasn't planned has no role.
    PlannedFile file(const QString& path) const;
    /// The plan without the files that aren't there, or not yet.
    QList<PlannedFile> written() const;
    QString fullPath(const QString& path) const;
};
