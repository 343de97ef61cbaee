#pragma once

#include "actions/ActionProvider.h"
#include "config/Settings.h"
#include "ui/Symbol.h"

class ActionCoordinator;

/// A part of the user's data that Quorin can work with, such as email or the calendar: its setting, its labels, and its
/// provider.
struct ActionService
{
    ActionProviderType type;
    Setting<bool> Settings::* isEnabled;
    Symbol symbol;
    const char* title;
    const char* description;
    bool isSuggested; ///< preselected in the setup wizard if no service is turned on
    std::shared_ptr<ActionProvider> (*newProvider)(Settings& settings);
    /// Returns a message that says what the user still has to set up, or what can't be read.
    Task<std::optional<QString>> (*findProblem)(Settings& settings);
};

/// All services, in the order of the Automation page and the setup wizard.
std::span<const ActionService> actionServices();

/// Gives the coordinator a provider for each service that is turned on, and updates them after every change in the
/// settings. MCP servers start and stop with their provider.
void registerActionProviders(ActionCoordinator& coordinator, Settings& settings);
