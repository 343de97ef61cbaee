#pragma once

#include "codegen/request/CodeGenerationRequest.h"

enum class ModelDesignAppType { general, backend, mobile };

/// The prompts that ask for a data model, in the form that `EntityDefinition::parseFromJSON` reads.
namespace ModelDesignSupport {
/// As `EntityDefinition::listFrom` reads them.
QJsonArray toJson(const QList<EntityDefinition>& entities);
/// Tells a model what the project at the request's folder stores already, so that it stays there under its names; empty
/// for a first order.
QString earlierModelText(const CodeGenerationRequest& request);
/// With logins, records may refer to the accounts, which are no part of the model.
QString buildPrompt(const QString& appName, const QString& purpose, ModelDesignAppType appType, bool hasLogins,
                    const QString& earlierModel = {});
/// Asks for the whole of a further order's data model, whose first version lacks the named parts of the earlier one.
QString buildWholeModelPrompt(const CodeGenerationRequest& request, const QList<EntityDefinition>& answered,
                              const QStringList& missing);
/// Asks for these entities as the user's feedback changes them.
QString buildModelRefinementPrompt(const QString& appName, const QString& purpose,
                                   const QList<EntityDefinition>& currentEntities, const QString& feedback);
} // namespace ModelDesignSupport
