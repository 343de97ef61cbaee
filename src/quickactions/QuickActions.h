#pragma once

#include "commands/CustomVoiceCommand.h"
#include "platform/Application.h"

/// What the buttons of the Quick Actions page start. `target` has the keyboard already; without one nothing is
/// selected. Each request has its own selection, target and Cancel, and tells the user what goes wrong.
namespace QuickActions {

void createReadme(const std::optional<Application>& target);
void explainCode(const std::optional<Application>& target);
/// Shows the improved code, and pastes nothing.
void fixCode(const std::optional<Application>& target);
void translate(const std::optional<Application>& target);
void runCustomCommand(const CustomVoiceCommand& command, const std::optional<Application>& target);

} // namespace QuickActions
