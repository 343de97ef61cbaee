#pragma once

#include "actions/ActionCoordinator.h"
#include "actions/audit/ActionAuditLog.h"
#include "actions/calendar/CalendarActionProvider.h"
#include "actions/mail/EmailActionProvider.h"
#include "actions/policy/ActionPolicyStore.h"
#include "base/Json.h"
#include "config/CloudAuditLogger.h"
#include "support/MailFolder.h"
#include "support/ScriptedSecretStore.h"
#include "support/UseModel.h"

/// A coordinator with real email, a real calendar, and a model. The policies allow everything.
struct Office
{
    MailFolder mail;
    HttpServer model;
    ScriptedSecretStore secrets;
    KeychainManager keychain{secrets};
    QTemporaryDir folder;
    ActionPolicyStore policies{folder.path(), keychain};
    ActionAuditLog audit{folder.path(), keychain};
    CloudAuditLogger auditFile{folder.path(), false};
    ActionCoordinator coordinator{policies, audit, auditFile};
    const QString calendarFolder = folder.filePath(QStringLiteral("calendars"));

    Office()
    {
        using enum ActionProviderType;
        coordinator.providers.insert(email, std::make_shared<EmailActionProvider>(Mail::inFolder(mail.inbox()),
                                                                                  mail.path(QStringLiteral("rules"))));
        coordinator.providers.insert(calendar,
                                     std::make_shared<CalendarActionProvider>(Calendar::inFolder(calendarFolder)));
        for (const ActionProviderType provider : {email, calendar})
            policies.save(
                {.provider = provider, .allowedActions = allActionTypes(), .approvalMode = ApprovalMode::automatic});
        useModel(model);
    }

    /// Adds a policy that takes precedence over the one that allows everything.
    QUuid addMailPolicy(ActionType action, ApprovalMode mode)
    {
        const ActionPolicy policy{
            .provider = ActionProviderType::email, .allowedActions = {action}, .approvalMode = mode, .priority = 1};
        policies.save(policy);
        return policy.id;
    }

    void modelAnswers(const QString& reply)
    {
        model.answer("/api/generate",
                     Json::compact(QJsonObject{{QStringLiteral("response"), reply}, {QStringLiteral("done"), true}}));
    }

    QStringList prompts() const
    {
        QStringList prompts;
        for (const HttpServer::Request& request : model.requests()) {
            if (request.path == "/api/generate")
                prompts << Json::parseObject(request.body).value(u"prompt").toString();
        }
        return prompts;
    }
};
