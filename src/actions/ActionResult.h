#pragma once

#include "actions/ActionRequest.h"

enum class ActionStatus { approved, rejected, blocked, failed, executed };

/// The result of a request.
struct ActionResult
{
    ActionStatus status = ActionStatus::failed;
    std::optional<QUuid> policyId = {};
    QStringList recipients = {}; ///< who has been written to
    std::optional<QString> error = {};
    std::optional<QString> output = {}; ///< for the user; "**" around the beginning of a line makes it bold
    QString textToCopy = {};            ///< a complete text, shown below the output in a box with a Copy button
    bool isVerbatim = false;            ///< output and error are a tool's text, so nothing in them is formatting
    NumberedLists lists = {};           ///< the lists in the output
    /// What a model may know about the output if it contains other people's words. If this isn't set, the model gets
    /// the first line.
    std::optional<QString> gist = {};
    bool isQuestion = false;                      ///< nothing was done, because the user has to answer a question first
    bool wasStarted = false;                      ///< the provider acted, so the text may contain private data
    bool isLeftToUser = false;                    ///< the item is open in another program, where the user can finish it
    std::optional<ActionRequest> listToRead = {}; ///< shows a list in which the user can find the answer

    static ActionResult executed(std::optional<QString> output = {});
    static ActionResult failed(const QString& error);

    /// Whether the action was only rejected because the user didn't answer in time.
    bool isUnanswered() const { return status == ActionStatus::rejected && error; }
    QString displayMessage() const;
    /// `displayMessage` as Markdown. Text from other people or tools is escaped.
    QString markdown() const;
    /// What the model that proposed the action is told: a tool's complete text, marked as data, or a single line for
    /// everything else.
    QString forModel() const;
};
