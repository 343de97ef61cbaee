#pragma once

#include "base/Task.h"

#include <QString>

/// Throws a `RequestError` with this message if no language model can be used.
void requireModel(const QString& message);

/// What to tell the user if a request fails.
struct FailureAlert
{
    QString title;
    QString message = QStringLiteral("%1"); ///< %1 is replaced with the reason
    bool reportsDeclinedPrompt = false;     ///< also show the alert if the user declined to send a prompt with secrets
};

/// Returns the reply. It's empty after a stop, or if the user declined to send the prompt. It's also empty if there's
/// no model yet; in that case, offers to set one up. Throws a `RequestError` if the model fails or doesn't answer.
Task<QString> modelAnswer(Task<QString> reply, FailureAlert failure, std::stop_token stop);
