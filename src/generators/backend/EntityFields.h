#pragma once

#include "codegen/design/ProjectDesign.h"
#include "codegen/ProjectPart.h"

/// The JavaScript types of all fields, by entity and field.
using EntityFields = QMap<QString, QMap<QString, QString>>;

/// Reads the CREATE TABLE statements in a text, without IDs and timestamps. If there are none, reads bullets such as
/// "- title (string)" as the fields of one entity called Entity.
EntityFields parseEntityFields(const QString& text);

/// Uses the first source that names any fields: the part's schema, the entities, the data
/// model's text, or the API plan.
EntityFields entityFields(const ProjectDesign& design, const ProjectPart& part);
