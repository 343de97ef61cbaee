#pragma once

#include "ai/AIService.h"
#include "organizer/DirectoryFileEntry.h"
#include "organizer/OrganizerPlan.h"

/// The organizer's step for screenshots.
namespace ScreenshotRenamer {
/// The screenshots, at any depth, that the plan doesn't put into the trash.
QList<DirectoryFileEntry> screenshotsToName(const QList<DirectoryFileEntry>& entries, const OrganizerPlan& plan);

/// The plan with a rename for each of these that can be named after what is on it, one after the other.
Task<OrganizerPlan> buildRenameOperations(QList<DirectoryFileEntry> screenshots, OrganizerPlan plan,
                                          std::shared_ptr<AIService> aiService, std::stop_token stop = {});
} // namespace ScreenshotRenamer
