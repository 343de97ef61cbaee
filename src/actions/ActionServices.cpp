/*
 * Keeps the coordinator's providers in step with the settings. The table describes each service,
 * with a function that creates its provider and one that looks for setup problems.
 * registerActionProviders applies the current settings once, and again after each change of the
 * automation switch or the service's own. Tool servers follow a separate path with a single
 * switch. The callbacks hold references to the coordinator and the settings, so both must outlive
 * them.
 */
#include "actions/ActionServices.h"

#include "actions/ActionCoordinator.h"
#include "actions/calendar/CalendarActionProvider.h"
#include "actions/mail/EmailActionProvider.h"
#include "actions/messages/MessagesActionProvider.h"
#include "actions/tools/MCPActionProvider.h"
#include "base/AppPaths.h"
#include "base/Log.h"
#include "config/EnterpriseConfigManager.h"
#include "mcp/MCPServerConfigStore.h"
#include "mcp/MCPServerManager.h"

using namespace Qt::StringLiterals;

namespace {
std::shared_ptr<ActionProvider> newEmailProvider(Settings& settings)
{
    const auto provider = std::make_shared<EmailActionProvider>(Mail::inFolder(settings.mailFolder()),
                                                                AppPaths::supportDirectory() + u"/mail_rules.json"_s,
                                                                settings.contactsFolder());
    provider->enforceRules();
    return provider;
}

Task<std::optional<QString>> mailProblem(Settings& settings)
{
    const std::unique_ptr<Mail> mail = Mail::inFolder(settings.mailFolder());
    try {
        // Called only to see whether it throws: the value is dropped, and an Error becomes the
        // returned message.
        co_await mail->source();
    } catch (const Error& error) {
        co_return error.message();
    }
    co_return std::nullopt;
}

std::shared_ptr<ActionProvider> newMessagesProvider(Settings& settings)
{
    return std::make_shared<MessagesActionProvider>(settings.messagesDatabase(), settings.contactsFolder());
}

Task<std::optional<QString>> messagesProblem(Settings& settings)
{
    co_return MessagesActionProvider(settings.messagesDatabase(), {}).problem();
}

std::shared_ptr<ActionProvider> newCalendarProvider(Settings& settings)
{
    return std::make_shared<CalendarActionProvider>(Calendar::inFolder(settings.calendarFolder()));
}

Task<std::optional<QString>> calendarProblem(Settings& settings)
{
    const std::optional<QString> problem = Calendar::inFolder(settings.calendarFolder())->problem();
    // A problem with the folder comes first; access is only checked if there is none.
    co_return problem ? problem : Calendar::accessProblem();
}

// Static storage keeps the entries valid for the returned span and for the callbacks that refer to
// them. The text ids are only marked for translation here, not translated.
constexpr ActionService services[] = {
    {ActionProviderType::email, &Settings::automationEmailEnabled, Symbol::mail,
     QT_TRID_NOOP("settings.automation.email"), QT_TRID_NOOP("automationOnboarding.email"), true, newEmailProvider,
     mailProblem},
    {ActionProviderType::messages, &Settings::automationMessagesEnabled, Symbol::chat,
     QT_TRID_NOOP("settings.automation.messages"), QT_TRID_NOOP("automationOnboarding.messages"), false,
     newMessagesProvider, messagesProblem},
    {ActionProviderType::calendar, &Settings::automationCalendarEnabled, Symbol::calendar,
     QT_TRID_NOOP("settings.automation.calendar"), QT_TRID_NOOP("automationOnboarding.calendar"), false,
     newCalendarProvider, calendarProblem},
};

void registerProvider(ActionCoordinator& coordinator, ActionProviderType type, std::shared_ptr<ActionProvider> provider)
{
    coordinator.providers.insert(type, std::move(provider));
    logLine(u"[Quorin-Action] Registered "_s + rawValue(type));
}

/// Tools have their own switch, and also work if automation is turned off.
void registerToolProvider(ActionCoordinator& coordinator, Settings& settings)
{
    const auto updateProvider = [&coordinator, &settings] {
        MCPServerManager& servers = MCPServerManager::shared();
        if (settings.mcpEnabled()) {
            // Without an enterprise state, the provider gets false for secret scanning. The value
            // is passed once, when the provider is created.
            const auto& rules = EnterpriseConfigManager::shared().enterpriseState();
            registerProvider(coordinator, ActionProviderType::mcp,
                             std::make_shared<MCPActionProvider>(servers, rules && rules->enforceSecretScanning));
            servers.startEnabledServers(MCPServerConfigStore::shared());
        } else if (coordinator.providers.remove(ActionProviderType::mcp)) {
            // The result of remove tells whether there was a provider, so nothing is stopped on a
            // first run with the switch off.
            start(servers.shutdownAll(), "stopping the MCP servers");
        }
    };
    updateProvider();
    settings.mcpEnabled.whenChanged(&coordinator, updateProvider);
}
} // namespace

std::span<const ActionService> actionServices()
{
    return services;
}

void registerActionProviders(ActionCoordinator& coordinator, Settings& settings)
{
    for (const ActionService& service : services) {
        const Setting<bool>& isEnabled = settings.*service.isEnabled;
        // service and isEnabled refer to the table and to the settings, not to anything local, so
        // the callback can still use them after the loop has moved on.
        const auto updateProvider = [&coordinator, &settings, &isEnabled, &service] {
            // Both switches must be on. A provider that already exists is kept, so another call
            // with the same settings doesn't replace it.
            if (!settings.automationEnabled() || !isEnabled())
                coordinator.providers.remove(service.type);
            else if (!coordinator.providers.contains(service.type))
                registerProvider(coordinator, service.type, service.newProvider(settings));
        };
        updateProvider();
        settings.automationEnabled.whenChanged(&coordinator, updateProvider);
        isEnabled.whenChanged(&coordinator, updateProvider);
    }
    registerToolProvider(coordinator, settings);
}
