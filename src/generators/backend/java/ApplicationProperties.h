#pragma once

#include "codegen/design/ProjectDesign.h"

/// The settings of a Spring Boot service.
namespace ApplicationProperties {
inline const QString path = QStringLiteral("src/main/resources/application.properties");

QString of(const ProjectDesign& design);
} // namespace ApplicationProperties
