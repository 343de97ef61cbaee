#pragma once

#include "generators/mobile/MobileFilePrompts.h"

/// What a model is asked about a mobile app as a whole, for the framework of the design's request.
namespace MobileDesignPrompts {
QString getDataModelDesignPrompt(const ProjectDesign& design);
/// Asks for the outline that `ScreenDefinition::parseFromDesign` reads, for the design's `modelDesign`.
QString getScreenDesignPrompt(const ProjectDesign& design);
/// Asks for the design's screens as the user's feedback changes them.
QString getScreenRefinementPrompt(const ProjectDesign& design, const QString& feedback);
/// For a design without screens. `sourceFolder` is where Kotlin and SwiftUI keep the sources of this app.
QString getFileListPrompt(const ProjectDesign& design, const QString& sourceFolder, const QString& frameworkVersion);
/// `folder` is where the project lies below the README; empty when that is beside it.
QString getReadmePrompt(const ProjectDesign& design, const QStringList& files, const QString& folder,
                        const MobileVersions& versions);
} // namespace MobileDesignPrompts
