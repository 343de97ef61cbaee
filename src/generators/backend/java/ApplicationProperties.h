#pragma once

#include "codegen/design/ProjectDesign.h"

/// The settings of a Spring Boot service.
namespace ApplicationProperties {
inline const QString path = QStringLiteral("src/main/resources/application.properties");

QString of(const ProjectDesign& design);
/// All lines that requests for this service may have written, for any database.
QString possibleLines(const ProjectDesign& design);
} // namespace ApplicationProperties
