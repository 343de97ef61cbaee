#pragma once

#include "organizer/DirectoryFileEntry.h"
#include "organizer/OrganizerOperation.h"

/// The prompt about a batch of loose files, and the operations in the model's reply.
namespace PlanRequest {
QString prompt(const QList<DirectoryFileEntry>& batch, const QString& rootDirectory,
               const QStringList& existingSubdirs);

/// Reads the moves and renames in a reply. Ignores files outside the batch and targets outside the folder. Returns
/// nothing if no operation is usable. A file that should stay gets a move to the path it already has.
std::optional<QList<OrganizerOperation>> parseOperations(const QString& reply, const QList<DirectoryFileEntry>& batch,
                                                         const QString& rootDirectory);
} // namespace PlanRequest
