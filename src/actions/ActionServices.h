#pragma once

#include "actions/ActionProvider.h"
#include "config/Settings.h"
#include "ui/Symbol.h"

class ActionCoordinator;

/// Something of the user's on which Quorin can act: how it is switched on, shown and made.
struct ActionService
{
    ActionProviderType type;
    Setting<bool> Settings::* isEnabled;
    Symbol symbol;
    const char* title;
    const char* description;
    bool isSuggested; ///< the setup wizard begins with it chosen while none is on
    std::shared_ptr<ActionProvider> (*newProvider)(Settings& settings);
    /// What the user has to set up before it can read anything, or what it can't read, in words for them.
    Task<std::optional<QString>> (*missing)(Settings& settings);
};

/// In the order of the Automation page and the setup wizard.
std::span<const ActionService> actionServices();

/// Gives the coordinator the providers that the settings switch on, now and after each change. MCP servers start and
/// stop with their provider.
void registerActionProviders(ActionCoordinator& coordinator, Settings& settings);
