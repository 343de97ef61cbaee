#include "actions/ActionResult.h"

#include "base/text/MarkdownEscapes.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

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

QString ActionResult::markdown() const
{
    static const QRegularExpression boldBeginning(uR"(^\\\*\\\*([^\n*]+?)\\\*\\\*)"_s,
                                                  QRegularExpression::MultilineOption);
    const QString text = displayMessage();
    if (isVerbatim && text.contains(u'\n'))
        return MarkdownEscapes::codeBlock(text);
    const QString escaped = MarkdownEscapes::text(text);
    return isVerbatim ? escaped : QString(escaped).replace(boldBeginning, u"**\\1**"_s);
}
