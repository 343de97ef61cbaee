#pragma once

#include "base/Task.h"
#include "codegen/request/CodeGenerationRequest.h"

#include <QJsonObject>

/// The first account of a service with logins.
namespace Administrator {
/// The account's `email`, `username`, and `passwordHash` (bcrypt), for the template that creates the account. Without a
/// password, an existing service keeps its own. A new password replaces the `replacedHashes`. Throws a
/// CodeGenerationError if nobody could log in with what the request says.
Task<QJsonObject> values(CodeGenerationRequest request, QString folder);
} // namespace Administrator
