#pragma once

#include "ai/AIService.h"
#include "organizer/DirectoryFileEntry.h"
#include "organizer/OrganizerPlan.h"

/// Finds names for screenshots.
namespace ScreenshotRenamer {
/// The screenshots at any depth, except those that the plan moves to the trash.
QList<DirectoryFileEntry> screenshotsToName(const QList<DirectoryFileEntry>& entries, const OrganizerPlan& plan);

/// Adds a rename to the plan for each screenshot whose content suggests a name. Reads one at a time.
Task<OrganizerPlan> buildRenameOperations(QList<DirectoryFileEntry> screenshots, OrganizerPlan plan,
                                          std::shared_ptr<AIService> aiService, std::stop_token stop = {});
} // namespace ScreenshotRenamer
