#pragma once

#include "actions/ActionRequest.h"

enum class ActionStatus { approved, rejected, blocked, failed, executed };

/// What became of a request.
struct ActionResult
{
    QUuid requestId = {};
    ActionStatus status = ActionStatus::failed;
    std::optional<QUuid> policyId = {};
    std::optional<QString> error = {};
    std::optional<QString> output = {}; ///< for the user, as Markdown
    std::optional<QDateTime> executedAt = {};

    static ActionResult executed(const ActionRequest& request, std::optional<QString> output = {});
    static ActionResult failed(const ActionRequest& request, const QString& error);

    /// Not by the user's choice: the question was left unanswered until its time was over.
    bool isUnanswered() const { return status == ActionStatus::rejected && error; }
    QString displayMessage() const;
};
