#pragma once

#include "codegen/files/FileSource.h"
#include "codegen/request/GenerationOptions.h"

/// The five handlers of an Express route file, which a model writes one by one. Operations have the names from its
/// skeleton, such as "GET_ALL".
namespace RouteOperations {
/// The operation's handler in a reply, without anything around it. Empty if there's none.
QString handlerIn(const QString& reply, const QString& operation);

/// Whether a handler is complete, sends a response, and does what its operation is for. It has to use the project's own
/// access to this database.
bool isOperationComplete(const QString& handler, const QString& operation, DatabaseType database);

/// Adds the export and, for missing handlers, the `defaultCode` of their gaps. Returns nothing if there's no router, or
/// no `defaultCode` for a missing handler.
std::optional<QString> completed(QString text, const QList<Gap>& gaps);
} // namespace RouteOperations
