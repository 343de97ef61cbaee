#pragma once

#include "commands/CustomVoiceCommand.h"
#include "platform/Application.h"

/// What the buttons on the Quick Actions page do. `target` must already have the keyboard focus. Without a target,
/// there's no selected text. Requests are independent of each other: each has its own selected text, target, and Cancel
/// button, and tells the user if something goes wrong.
namespace QuickActions {

void createReadme(const std::optional<Application>& target);
void explainCode(const std::optional<Application>& target);
/// Shows the improved code. Doesn't paste anything.
void fixCode(const std::optional<Application>& target);
void translate(const std::optional<Application>& target);
void runCustomCommand(const CustomVoiceCommand& command, const std::optional<Application>& target);

} // namespace QuickActions
