#pragma once

#include "codegen/design/ProjectDesign.h"
#include "generators/web/WebFamily.h"

#include <QJsonObject>

/// The values for the templates of all websites.
namespace WebValues {
QJsonObject of(const WebFamily& family, const ProjectDesign& design);

/// All entities, except the built-in user, whose pages come with the logins.
QList<EntityDefinition> entitiesWithPages(const ProjectDesign& design);
} // namespace WebValues
