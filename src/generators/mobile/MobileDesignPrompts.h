#pragma once

#include "generators/mobile/MobileFilePrompts.h"

/// The questions to a model about a mobile app as a whole, for the framework in the design's request.
namespace MobileDesignPrompts {
QString getDataModelDesignPrompt(const ProjectDesign& design);
/// Asks for the outline that `ScreenDefinition::parseFromDesign` reads, based on the design's `modelDesign`.
QString getScreenDesignPrompt(const ProjectDesign& design);
/// Asks for the design's screens with the changes from the user's feedback.
QString getScreenRefinementPrompt(const ProjectDesign& design, const QString& feedback);
/// Asks for the files of a design without screens. `sourceFolder` is where Kotlin and SwiftUI keep the sources.
QString getFileListPrompt(const ProjectDesign& design, const QString& sourceFolder, const QString& frameworkVersion);
/// A Markdown list that says how to run the app. `folder` is the path from the README to the project. Empty if both are
/// in the same folder.
QString getStartInstructions(const ProjectDesign& design, const QString& folder, const MobileVersions& versions);
QString getReadmePrompt(const ProjectDesign& design, const QStringList& files, const QString& startInstructions);
} // namespace MobileDesignPrompts
