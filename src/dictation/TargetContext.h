#pragma once

#include "ai/prompts/FormattingContext.h"
#include "dictation/Transcript.h"

// What Quorin can tell about text from the application that will receive it.

FormattingContext createFormattingContext(const std::optional<Application>& target, const QString& text);
/// For text that was dictated or typed for this application.
FormattingContext createFormattingContext(const Transcript& transcript);

/// The kind of writing that the application is being used for. In a browser, that depends on the page.
ApplicationKind kindOfTarget(const std::optional<Application>& target);

/// Whether the application is being used to write programs or commands. An editor's Markdown doesn't count as code.
bool isCode(const FormattingContext& context);
bool isCode(const std::optional<Application>& target);

/// Whether it's one of Quorin's own windows.
bool isOwnWindow(const std::optional<Application>& target);

/// Whether the application is a code editor.
bool isIDEApp(const std::optional<Application>& application);

/// The file name in an editor's window title, such as `main.swift`. Empty if there's none.
QString editedFile(const QString& windowTitle, const QString& bundleIdentifier);
