#pragma once

#include "ai/prompts/FormattingContext.h"
#include "dictation/Transcript.h"

// What the application that will receive a text reveals about the text.

FormattingContext createFormattingContext(const std::optional<Application>& target, const QString& text);
/// For a text that was dictated or typed for this application.
FormattingContext createFormattingContext(const Transcript& transcript);

/// What people write there now. In a browser, that depends on the page.
ApplicationKind kindOfTarget(const std::optional<Application>& target);

/// Whether people write programs or commands there. An editor's Markdown doesn't count as code.
bool isCode(const FormattingContext& context);
bool isCode(const std::optional<Application>& target);

/// Whether it's a code editor.
bool isIDEApp(const std::optional<Application>& application);

/// The file name in an editor's window title, such as `main.swift`. Empty if there's none.
QString editedFile(const QString& windowTitle, const QString& bundleIdentifier);
