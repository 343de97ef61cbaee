#pragma once

#include "organizer/DirectoryFileEntry.h"
#include "organizer/OrganizerOperation.h"

/// What a model is asked about one batch of loose files, and what is made of its reply.
namespace PlanRequest {
QString prompt(const QList<DirectoryFileEntry>& batch, const QString& rootDirectory,
               const QStringList& existingSubdirs);

/// The moves and renames of a reply, as far as they concern files of the batch and stay inside the folder. Nothing when
/// the reply holds no JSON array of objects with strings, or not one of them can be used. A file that stays where it is
/// has a move to its own place.
std::optional<QList<OrganizerOperation>> parseOperations(const QString& reply, const QList<DirectoryFileEntry>& batch,
                                                         const QString& rootDirectory);
} // namespace PlanRequest
