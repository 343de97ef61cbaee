#pragma once

#include "organizer/DirectoryFileEntry.h"
#include "organizer/OrganizerOperation.h"

/// The prompt about a batch of loose files, and the operations in the model's reply.
namespace PlanRequest {
QString prompt(const QList<DirectoryFileEntry>& batch, const QString& rootDirectory,
               const QStringList& existingSubdirs);

/// Reads the moves and renames in a reply. Drops those for files outside the batch, and those that lead out of the
/// folder. Returns nothing if none of them is usable. A file that should stay is moved to its current path.
std::optional<QList<OrganizerOperation>> parseOperations(const QString& reply, const QList<DirectoryFileEntry>& batch,
                                                         const QString& rootDirectory);
} // namespace PlanRequest
