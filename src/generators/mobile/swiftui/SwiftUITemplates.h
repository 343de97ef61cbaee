#pragma once

#include "generators/mobile/MobileApp.h"

namespace SwiftUITemplates {
/// The root view: a single screen, or one tab for each screen that no other opens. There has to be at least one screen.
QString generateContentView(const MobileApp& app);
/// The complete service, with lists that are also stored on the device, and with methods named after the approved
/// entities. For an app without models, only a skeleton.
QString generateAppServiceSkeleton(const MobileApp& app, const QList<EntityDefinition>& entities);
/// The model must be one of the `structs`, which come from `SwiftNames::structsOf`.
QString generateModelFile(const EntityDefinition& model);
/// The skeleton opens the screens that this one links to as sheets.
QString generateViewSkeleton(const ScreenDefinition& screen, const MobileApp& app,
                             const QList<EntityDefinition>& entities);
} // namespace SwiftUITemplates
