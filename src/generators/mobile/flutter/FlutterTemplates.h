#pragma once

#include "generators/mobile/flutter/DartApp.h"

namespace FlutterTemplates {
QString generatePubspecYaml(const QString& appName);
/// The entry file, including the tabs if the app has several. There has to be at least one screen.
QString generateMainDart(const QString& appName, const DartApp& app);
/// The complete service, with lists of all models that screens use, stored on the device. For an app without models,
/// only a skeleton.
QString generateAppServiceSkeleton(const DartApp& app);
/// An immutable class.
QString generateModelFile(const DartModel& model);
} // namespace FlutterTemplates
