#pragma once

#include "generators/mobile/flutter/DartApp.h"

namespace FlutterTemplates {
QString generatePubspecYaml(const QString& appName);
/// The entry: a single screen is the home page, and several are tabs. The app must have a screen.
QString generateMainDart(const QString& appName, const DartApp& app);
/// Complete, with lists in memory for the models that screens use. Only an app without models gets a skeleton.
QString generateAppServiceSkeleton(const DartApp& app);
/// An immutable class.
QString generateModelFile(const DartModel& model);
} // namespace FlutterTemplates
