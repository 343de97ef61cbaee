#pragma once

#include "codegen/design/ProjectDesign.h"

#include <QJsonObject>
#include <QMap>

/// The design as templates and prompts read it. A stack adds the spellings that are its own.
namespace MobileValues {
/// `app` with name, purpose, competitors and bundleId; the `entities` with name and plural; the `screens`.
QJsonObject of(const ProjectDesign& design);
/// Its name and purpose; `takesItem`, whether it may be opened with one; `models`, `links` and `elements` as lists, the
/// first and the last also as `modelsText` and `elementsText`.
QJsonObject of(const ScreenDefinition& screen);

/// Fills a file of the framework's folder below resources/generators/mobile.
QString fill(MobileFramework framework, const QString& name, const QJsonObject& values);
/// Fills all files below a folder of the framework, and gives them by their paths in it.
QMap<QString, QString> fillFolder(MobileFramework framework, const QString& folder, const QJsonObject& values);
/// Fills a file that serves all frameworks.
QString fill(const QString& name, const QJsonObject& values);
} // namespace MobileValues
