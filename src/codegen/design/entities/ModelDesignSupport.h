#pragma once

#include "codegen/design/entities/EntityDefinition.h"

enum class ModelDesignAppType { general, backend, mobile };

/// The prompts that ask for a data model, in the form that `EntityDefinition::parseFromJSON` reads.
namespace ModelDesignSupport {
/// As `EntityDefinition::listFrom` reads them.
QJsonArray toJson(const QList<EntityDefinition>& entities);
/// Tells a model what the project stores already, so that it stays there under its names; empty without entities.
QString earlierModelText(const QList<EntityDefinition>& earlier);
/// With logins, records may refer to the accounts, which are no part of the model.
QString buildPrompt(const QString& appName, const QString& purpose, ModelDesignAppType appType, bool hasLogins,
                    const QList<EntityDefinition>& earlier = {});
/// Asks for these entities as the user's feedback changes them.
QString buildModelRefinementPrompt(const QString& appName, const QString& purpose,
                                   const QList<EntityDefinition>& currentEntities, const QString& feedback);
} // namespace ModelDesignSupport
