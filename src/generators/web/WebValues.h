#pragma once

#include "codegen/design/ProjectDesign.h"
#include "generators/web/WebFamily.h"

#include <QJsonObject>

/// What the templates of all websites are filled with.
namespace WebValues {
QJsonObject of(const WebFamily& family, const ProjectDesign& design);

/// All but the user, when authentication brings its own pages for that.
QList<EntityDefinition> entitiesWithPages(const ProjectDesign& design);
} // namespace WebValues
