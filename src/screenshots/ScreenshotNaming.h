#pragma once

#include "ai/AIService.h"
#include "screenshots/ScreenshotOCRService.h"

#include <QDateTime>

/// Asks a model to name a screenshot, and turns its reply into a file name. Names don't include the extension.
namespace ScreenshotNaming {
/// Whether this model may read the text. A good name isn't worth sending a secret to the cloud.
Task<bool> maySend(ScreenshotContent content, std::shared_ptr<AIService> aiService);

/// The prompt for a screenshot that was just taken in this application.
QString servicePrompt(const ScreenshotContent& content, const QString& appName);
/// The prompt for a screenshot that the organizer has found in a folder.
QString organizerPrompt(const ScreenshotContent& content);
FormattingContext formattingContext(std::optional<JudgmentPath> judgmentPath = {});

/// Returns up to 80 lowercase ASCII letters, digits of any script, and single hyphens between them. May be empty.
QString sanitizeFilename(const QString& text);
/// "firefox-screenshot-2026-03-02-1507"
QString fallbackFilename(const QString& appName, const QDateTime& time);
/// Adds the extension of the screenshot at `path` to the name.
QString withExtensionOf(const QString& path, const QString& name);
} // namespace ScreenshotNaming
