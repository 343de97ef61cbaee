#pragma once

#include "base/Task.h"
#include "codegen/request/CodeGenerationRequest.h"

#include <QJsonObject>

/// The first account of a service with logins.
namespace Administrator {
/// Its `email`, `username` and `passwordHash` (bcrypt), for the template that seeds it. Without a password, that of the
/// service which is in the folder already stays; a new one takes the place of the `replacedHashes`. Throws a
/// CodeGenerationError when nobody could log in with what the request names.
Task<QJsonObject> values(CodeGenerationRequest request, QString folder);
} // namespace Administrator
