#pragma once

#include "codegen/design/ProjectDesign.h"

#include <QJsonObject>
#include <QMap>

/// The values of a design for templates and prompts. Each stack adds its own spellings.
namespace MobileValues {
/// `app` (name, purpose, competitors, and bundleId), `entities` (name and plural), and `screens`.
QJsonObject of(const ProjectDesign& design);
/// A screen's name and purpose; `takesItem`, whether it may be opened with an item; and the lists `models`, `links`,
/// and `elements`. `modelsText` and `elementsText` are two of these lists as text.
QJsonObject of(const ScreenDefinition& screen);

/// Fills a template in the framework's folder below resources/generators/mobile.
QString fill(MobileFramework framework, const QString& name, const QJsonObject& values);
/// Fills all templates in a folder of the framework, and returns them by their paths in that folder.
QMap<QString, QString> fillFolder(MobileFramework framework, const QString& folder, const QJsonObject& values);
/// Fills a template that all frameworks share.
QString fill(const QString& name, const QJsonObject& values);
} // namespace MobileValues
