#include "actions/ActionResult.h"

ActionResult ActionResult::executed(const ActionRequest& request, std::optional<QString> output)
{
    return {.requestId = request.id,
            .status = ActionStatus::executed,
            .output = std::move(output),
            .executedAt = QDateTime::currentDateTimeUtc()};
}

ActionResult ActionResult::failed(const ActionRequest& request, const QString& error)
{
    return {.requestId = request.id, .status = ActionStatus::failed, .error = error};
}

QString ActionResult::displayMessage() const
{
    switch (status) {
    case ActionStatus::approved:
        return qtTrId("action.result.approved");
    case ActionStatus::rejected:
        return error.value_or(qtTrId("action.result.rejected"));
    case ActionStatus::blocked:
        return qtTrId("action.result.blocked");
    case ActionStatus::failed:
        return qtTrId("action.result.failed").arg(error.value_or(qtTrId("action.result.unknownError")));
    case ActionStatus::executed:
        return output && !output->isEmpty() ? *output : qtTrId("action.result.executed");
    }
    Q_UNREACHABLE();
}
