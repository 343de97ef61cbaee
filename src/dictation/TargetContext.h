#pragma once

#include "ai/prompts/FormattingContext.h"
#include "dictation/Transcript.h"

// What the application in which a text will land tells about the text.

FormattingContext createFormattingContext(const std::optional<Application>& target, const QString& text);
/// Of a text that was spoken or typed for it.
FormattingContext createFormattingContext(const Transcript& transcript);

/// What people write there now; a browser may have turned to another page.
ApplicationKind kindOfTarget(const std::optional<Application>& target);

/// Whether programs or commands are written there. An editor's Markdown is prose.
bool isCode(const FormattingContext& context);
bool isCode(const std::optional<Application>& target);

/// Whether programs are written in it.
bool isIDEApp(const std::optional<Application>& application);

/// The file that an editor names in its window title, such as "main.swift"; empty when it names none.
QString editedFile(const QString& windowTitle, const QString& bundleIdentifier);
