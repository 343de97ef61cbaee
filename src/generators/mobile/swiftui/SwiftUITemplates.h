#pragma once

#include "generators/mobile/MobileApp.h"

namespace SwiftUITemplates {
/// The root view: a single screen, or a tab for each that no other opens. The app must have a screen.
QString generateContentView(const MobileApp& app);
/// Complete, with lists that are also kept on the device and methods that are called after the approved entities. Only
/// an app without models gets a skeleton.
QString generateAppServiceSkeleton(const MobileApp& app, const QList<EntityDefinition>& entities);
/// For one of the `structs`, which are those of `SwiftNames::structsOf`.
QString generateModelFile(const EntityDefinition& model, const QList<EntityDefinition>& structs);
/// It opens the screens that it leads to as sheets.
QString generateViewSkeleton(const ScreenDefinition& screen, const MobileApp& app,
                             const QList<EntityDefinition>& entities);
} // namespace SwiftUITemplates
