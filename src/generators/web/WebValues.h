#pragma once

#include "codegen/design/ProjectDesign.h"
#include "generators/web/WebFamily.h"

#include <QJsonObject>

/// The values for the templates of all websites.
namespace WebValues {
QJsonObject of(const WebFamily& family, const ProjectDesign& design);

/// All entities, except the user if logins bring their own pages for that.
QList<EntityDefinition> entitiesWithPages(const ProjectDesign& design);
} // namespace WebValues
