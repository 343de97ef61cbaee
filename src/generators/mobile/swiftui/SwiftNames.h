#pragma once

#include "generators/mobile/MobileApp.h"

/// Names that Swift and Xcode accept.
namespace SwiftNames {
/// The name of the project, its target, and its folder: "My Cool-App 2" becomes MyCoolApp2. Letters outside ASCII stay.
QString projectName(const QString& appName);

/// An entity `Task` becomes `TaskItem`, because Swift has a `Task`. A screen `HomeScreen` becomes `HomeView`.
extern const MobileNaming naming;

/// The models as their structs declare them: without a field `id`, because each struct has one anyway, and with the
/// type UUID for a reference that would make a struct contain itself.
QList<EntityDefinition> structsOf(QList<EntityDefinition> models);
QList<EntityDefinition> structsOf(const ProjectDesign& design);
} // namespace SwiftNames
