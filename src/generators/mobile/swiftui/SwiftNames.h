#pragma once

#include "generators/mobile/MobileApp.h"

/// Names as Swift and Xcode take them.
namespace SwiftNames {
/// Of the project, its target and its folder: "My Cool-App 2" is MyCoolApp2. Letters outside ASCII stay.
QString projectName(const QString& appName);

/// An entity `Task` is `TaskItem`, since Swift has a `Task`; a screen `HomeScreen` is `HomeView`.
extern const MobileNaming naming;

/// The models as their structs declare them: without a field `id`, which each has anyway, and with the type UUID for
/// a reference that would make a struct hold itself.
QList<EntityDefinition> structsOf(QList<EntityDefinition> models);
QList<EntityDefinition> structsOf(const ProjectDesign& design);
} // namespace SwiftNames
