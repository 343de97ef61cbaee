#pragma once

#include "platform/Application.h"

/// Whether this terminal only shows a text editor, such as Vim. False if one of its tabs has a prompt or another
/// program.
bool isTextEditorIn(const Application& terminal);
/// Whether one of the terminal's tabs may show a messaging app, such as WeeChat.
bool isMessagingAppIn(const Application& terminal);
