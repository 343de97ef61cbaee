#pragma once

#include "ai/AIService.h"
#include "screenshots/ScreenshotOCRService.h"

#include <QDateTime>

/// How a model is asked for the name of a screenshot, and what is made of its reply. Names are without extension.
namespace ScreenshotNaming {
/// Whether this model may read it: a name isn't worth a secret that leaves the machine.
Task<bool> maySend(ScreenshotContent content, std::shared_ptr<AIService> aiService);

/// For a screenshot that has just been taken in this application.
QString servicePrompt(const ScreenshotContent& content, const QString& appName);
/// For one that the organizer has found.
QString organizerPrompt(const ScreenshotContent& content);
FormattingContext context(std::optional<JudgmentPath> judgmentPath = {});

/// Lower-case ASCII letters and numbers with single hyphens between them, 80 characters at most. May be empty.
QString sanitizeFilename(const QString& text);
/// "firefox-screenshot-2026-03-02-1507"
QString fallbackFilename(const QString& appName, const QDateTime& time);
/// The file name of a screenshot that gets this name: its extension stays as it is.
QString withExtensionOf(const QString& path, const QString& name);
} // namespace ScreenshotNaming
