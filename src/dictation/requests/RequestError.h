#pragma once

#include "base/Error.h"

/// Ends a request with an alert that has this title and message.
class RequestError : public Error
{
public:
    RequestError(QString title, const QString& message) : Error(message), title(std::move(title)) {}

    const QString title;
};
