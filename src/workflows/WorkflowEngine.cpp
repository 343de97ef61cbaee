/*
 * Runs the steps of an approved workflow in sequence, each as a request to the coordinator. Two
 * sets of data are kept apart: `triggerData` stays as the user approved it, while
 * `execution.extractedData` starts as a copy and grows with what the steps' outputs contain. Each
 * step takes its parameters from the growing set. The first step that isn't executed or approved
 * ends the run, and the result tells the caller which one it was.
 */
#include "workflows/WorkflowEngine.h"

#include "actions/ActionCoordinator.h"
#include "base/Log.h"
#include "workflows/extraction/AIContentExtractor.h"

using namespace Qt::StringLiterals;

namespace {
ActionParameters parametersOf(const WorkflowStepDefinition& step, const QString& number, const TriggerData& data)
{
    // Mapped values are inserted over the static ones, so a static value serves as the default
    // when its key has no data.
    ActionParameters parameters = step.staticParameters;
    for (const auto& [name, key] : step.mappedParameters.asKeyValueRange()) {
        // If there's no link for the meeting, it takes place at its location.
        const bool mayUseLocation = name == u"location" && key == TriggerKey::meetingLink && data[key].isEmpty();
        // An empty link is replaced only if the data has a location. Without one, the next branch
        // inserts the empty link if its key exists.
        if (mayUseLocation && data.contains(TriggerKey::location))
            parameters.insert(name, data[TriggerKey::location]);
        else if (data.contains(key))
            parameters.insert(name, data[key]);
        else
            logLine(u"[Quorin-Workflow] Step %1: mapped param '%2' has no value for key '%3'"_s.arg(number, name, key));
    }
    return parameters;
}

// Adds only fields whose key is absent. An existing value is kept even if it's empty, so a step
// can't alter what the user has approved.
void mergeOutput(const QString& output, TriggerData& data)
{
    const ExtractedFields newFields = AIContentExtractor::regexExtract(output);
    for (const auto& [field, value] : newFields.asKeyValueRange()) {
        if (!data.contains(TriggerKey::forField(field)))
            data.insert(TriggerKey::forField(field), value);
    }
}
} // namespace

Task<WorkflowExecution> WorkflowEngine::execute(WorkflowDefinition workflow, TriggerData triggerData,
                                                NumberedLists lists, ActionCoordinator* coordinator)
{
    logLine(u"[Quorin-Workflow] All extracted data before steps: "_s + TriggerKey::keysForLog(triggerData));
    WorkflowExecution execution{.extractedData = triggerData};
    const QList<WorkflowStepDefinition> steps = workflow.sortedSteps();
    for (const WorkflowStepDefinition& step : steps) {
        // The results so far are as many as the steps before this one. With two results, the index
        // is 2, and the log shows step 3.
        execution.currentStepIndex = execution.stepResults.size();
        const QString number = QString::number(execution.currentStepIndex + 1);
        const QString position = number + u'/' + QString::number(steps.size());
        const ActionRequest request{.provider = step.provider,
                                    .actionType = step.actionType,
                                    .parameters = parametersOf(step, number, execution.extractedData),
                                    .reasoning = u"Workflow step %1: %2"_s.arg(position, workflow.name),
                                    .lists = lists,
                                    // The user has approved these values, but not the ones that earlier steps have
                                    // added.
                                    .knownText = (step.staticParameters.values() + triggerData.values()).join(u'\n')};
        logLine(u"[Quorin-Workflow] Step %1: %2 — params: %3"_s.arg(position, request.kind(),
                                                                    TriggerKey::keysForLog(request.parameters)));

        // Has to finish before the next request is built, because that request may use this step's
        // output.
        const ActionResult result = co_await coordinator->propose(request);
        execution.stepResults << result;
        // A status other than these two ends the run. Those that are neither `rejected` nor
        // `blocked` are logged as failed.
        if (result.status != ActionStatus::executed && result.status != ActionStatus::approved) {
            const QStringView outcome = result.status == ActionStatus::rejected  ? u"rejected"
                                        : result.status == ActionStatus::blocked ? u"blocked"
                                                                                 : u"failed";
            logLine(u"[Quorin-Workflow] Step %1 %2"_s.arg(number, outcome));
            // The index isn't advanced any more, so it still points at the step that failed, and
            // the last result belongs to it.
            execution.status = WorkflowExecutionStatus::failed;
            break;
        }
        logLine(u"[Quorin-Workflow] Step %1 succeeded"_s.arg(number));
        mergeOutput(result.output.value_or(QString()), execution.extractedData);
    }
    // A workflow without steps also gets here, as completed, with index 0 and no results.
    co_return execution;
}
