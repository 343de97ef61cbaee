#pragma once

#include "codegen/design/ProjectDesign.h"
#include "codegen/ProjectPart.h"

/// For each entity, the type that each of its fields has in JavaScript.
using EntityFields = QMap<QString, QMap<QString, QString>>;

/// From the CREATE TABLE statements of a text, without ids and time stamps; else from its bullets, such as
/// "- title (string)", for one entity called Entity.
EntityFields parseEntityFields(const QString& text);

/// From the first that names any: the part's written schema, the entities, the data model's text, the API plan.
EntityFields entityFields(const ProjectDesign& design, const ProjectPart& part);
