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
    std::optional<QString> output = {}; ///< for the user; "**" around the beginning of a line makes it bold
    QString toCopy = {};                ///< a whole text, which stands below that in a box with a button to copy it
    bool isVerbatim = false;            ///< output and error are a tool's own text, in which nothing is a mark
    NumberedLists lists = {};           ///< what the output lists
    /// What a model may know of an output that holds a stranger's words. Absent: the first line.
    std::optional<QString> gist = {};
    bool isQuestion = false;                      ///< it only asks the user for something
    bool isLeftToUser = false;                    ///< it is open in another program, where they finish it
    std::optional<ActionRequest> listToRead = {}; ///< in which they find the answer
    std::optional<QDateTime> executedAt = {};

    static ActionResult executed(const ActionRequest& request, std::optional<QString> output = {});
    static ActionResult failed(const ActionRequest& request, const QString& error);

    /// Not by the user's choice: the question was left unanswered until its time was over.
    bool isUnanswered() const { return status == ActionStatus::rejected && error; }
    QString displayMessage() const;
    /// `displayMessage` as a page of Markdown, on which no text of a stranger's or a tool's is one.
    QString markdown() const;
    /// What the model that proposed the action is told: a tool's own text as data, of anything else one line.
    QString forModel() const;
};
