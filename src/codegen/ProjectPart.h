#pragma once

#include "codegen/files/plan/PlannedFile.h"
#include "codegen/repair/BuildResult.h"

#include <memory>
#include <optional>
#include <QMap>

class Stack;

/// A folder of the project, and the stack that generates it. A project with a backend and a frontend has two parts. A
/// part owns only the files that the run wrote or its scaffold created. The run doesn't replace, read, or repair any
/// other files. All paths are relative to the folder.
struct ProjectPart
{
    std::shared_ptr<Stack> stack = {};
    QString folder = {};
    QList<PlannedFile> plan = {};
    QStringList suggestedPaths = {};     ///< the model's file list, including files from earlier requests
    QStringList keptFiles = {};          ///< files to leave unchanged; in the end, only those that somebody has edited
    QMap<QString, QString> texts = {};   ///< contents of the files written so far, by path
    QMap<QString, QString> remarks = {}; ///< what was wrong with the last failed repair of a file, by path
    QStringList scaffoldFiles = {};
    bool isCheckable = true; ///< this computer has the tools to check the part
    BuildResult::Outcome outcome = BuildResult::Outcome::notChecked;
    std::optional<BuildResult> lastCheck = {}; ///< empty if a file has changed since the last check

    bool owns(const QString& path) const;
    /// The text of one of the part's own files, otherwise empty. Throws a FileError if a scaffold file is gone.
    QString text(const QString& path) const;
    /// Whether somebody has changed the file since the run last wrote it. Empty lines at its end don't count.
    bool isEdited(const QString& path) const;
    /// The file's entry in the plan. A file that wasn't planned has no role.
    PlannedFile file(const QString& path) const;
    /// The planned files that exist so far.
    QList<PlannedFile> writtenFiles() const;
    QString fullPath(const QString& path) const;
};
