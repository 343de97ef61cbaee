#pragma once

#include "generators/mobile/flutter/DartApp.h"

namespace FlutterTemplates {
QString generatePubspecYaml(const QString& appName);
/// The entry, with the tabs of an app that has several. The app must have a screen.
QString generateMainDart(const QString& appName, const DartApp& app);
/// Complete, with lists that stay on the device for the models that screens use. Only an app without models gets a
/// skeleton.
QString generateAppServiceSkeleton(const DartApp& app);
/// An immutable class.
QString generateModelFile(const DartModel& model);
} // namespace FlutterTemplates
