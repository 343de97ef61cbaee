#pragma once

#include "base/Task.h"

#include <QString>

/// Throws a `RequestError` with this message while no language model can be used.
void requireModel(const QString& message);

/// How a request tells that it got no answer.
struct FailureAlert
{
    QString title;
    QString message = QStringLiteral("%1"); ///< the reason takes the place of %1
    bool tellsOfDeclinedPrompt = false;
};

/// The reply. Empty after a stop, and when the user declined to send the
/// prompt. Throws a `RequestError` when the model fails or leaves no answer.
Task<QString> modelAnswer(Task<QString> reply, FailureAlert failure, std::stop_token stop);
