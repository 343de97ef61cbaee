#pragma once

#include "codegen/files/FileSource.h"
#include "codegen/request/GenerationOptions.h"

/// The five handlers of an Express route file, as a model writes them one by one. Operations are named as in its
/// skeleton: "GET_ALL".
namespace RouteOperations {
/// The operation's handler in a reply, without what stands around it; empty when there is none.
QString handlerIn(const QString& reply, const QString& operation);

/// Whether a handler is whole, answers, and does what its operation is for with the project's access to this database.
bool isOperationComplete(const QString& handler, const QString& operation, DatabaseType database);

/// The file with its export, and the gaps' stand-ins for the handlers that it lacks. Nothing when it has no router, or
/// lacks a handler without a stand-in.
std::optional<QString> completed(QString text, const QList<Gap>& gaps);
} // namespace RouteOperations
