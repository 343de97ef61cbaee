#pragma once

#include "platform/Application.h"

// Both are false if one of the terminal's tabs has a prompt or another program.
/// Whether this terminal only shows a text editor, such as Vim.
bool isTextEditorIn(const Application& terminal);
/// Whether it only shows a messaging app, such as WeeChat.
bool isMessagingAppIn(const Application& terminal);
