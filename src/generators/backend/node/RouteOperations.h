#pragma once

#include "codegen/files/FileSource.h"

/// The five handlers of an Express route file, as a model writes them one by one. Operations are named as in its
/// skeleton: "GET_ALL".
namespace RouteOperations {
/// The operation's handler in a reply, without what stands around it; empty when there is none.
QString handlerIn(const QString& reply, const QString& operation);

/// Whether a handler is whole, answers, and does to this kind of database what its operation is for.
bool isOperationComplete(const QString& handler, const QString& operation, bool isSql);

/// The file with its export, and the gaps' stand-ins for the handlers that it lacks. Nothing when it has no router, or
/// lacks a handler without a stand-in.
std::optional<QString> completed(QString text, const QList<Gap>& gaps);
} // namespace RouteOperations
