#pragma once

#include "config/FormattingContext.h"
#include "platform/Application.h"

// What the application in which a text will land tells about the text.

/// `selection` is what was selected there when the user began to speak.
FormattingContext createFormattingContext(const std::optional<Application>& target, const QString& text,
                                          const std::optional<QString>& selection = {});

/// Whether programs or commands are written there. An editor's Markdown is prose.
bool isCode(const FormattingContext& context);

/// Whether programs are written in it.
bool isIDEApp(const std::optional<Application>& application);

/// The file that an editor names in its window title, such as "main.swift"; empty when it names none.
QString editedFile(const QString& windowTitle, const QString& bundleIdentifier);
