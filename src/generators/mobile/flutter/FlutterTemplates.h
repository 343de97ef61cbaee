#pragma once

#include "generators/mobile/flutter/DartApp.h"

namespace FlutterTemplates {
QString generatePubspecYaml(const QString& appName);
/// The entry file. If the app has several tabs, it has those, too. There has to be at least one screen.
QString generateMainDart(const QString& appName, const DartApp& app);
/// Complete, with lists of all models that screens use, stored on the device. Only an app
/// without models gets a skeleton.
QString generateAppServiceSkeleton(const DartApp& app);
/// An immutable class.
QString generateModelFile(const DartModel& model);
} // namespace FlutterTemplates
