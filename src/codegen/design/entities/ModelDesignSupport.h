#pragma once

#include "codegen/request/CodeGenerationRequest.h"

enum class ModelDesignAppType { general, backend, mobile };

/// The prompts that ask for a data model, in the form that `EntityDefinition::parseFromJSON` reads.
namespace ModelDesignSupport {
/// Writes the entities as `EntityDefinition::listFrom` reads them.
QJsonArray toJson(const QList<EntityDefinition>& entities);
/// Tells the model what the existing project already stores, so that the new data model keeps everything under the same
/// names. Empty for a first request.
QString earlierModelText(const CodeGenerationRequest& request);
/// With logins, records may refer to accounts, although those aren't part of the data model.
QString buildPrompt(const QString& appName, const QString& purpose, ModelDesignAppType appType, bool hasLogins,
                    const QString& earlierModel = {});
/// Asks for these entities with the changes from the user's feedback.
QString buildModelRefinementPrompt(const QString& appName, const QString& purpose,
                                   const QList<EntityDefinition>& currentEntities, const QString& feedback);
} // namespace ModelDesignSupport
