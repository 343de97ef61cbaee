#pragma once

#include "codegen/design/ProjectDesign.h"
#include "codegen/files/plan/PlannedFile.h"

#include <QMap>

/// The prompts that serve every stack.
namespace PromptBuilder {
/// Asks for the data model of a backend, or the detailed requirements of any other app. Scripts have prompts of their
/// own.
QString buildRequirementsExpansionPrompt(const CodeGenerationRequest& request);

/// Asks for one file of an app. `modelContext` tells of its design and `guidance` holds the stack's own rules; both may
/// be empty.
QString buildSingleFilePrompt(const ProjectDesign& design, const QString& framework, const QString& path,
                              const QList<PlannedFile>& plan, const QString& modelContext, const QString& guidance);

/// The prompt for a file that earlier orders have made, or else for its specification, with its text.
QString buildChangePrompt(const QString& prompt, const QString& path, const QString& text, bool isFile = true);
/// The prompt for a file list, with the files of `earlier` ones; as it is without any.
QString buildFileListPrompt(const QString& prompt, const QStringList& earlier);

/// Asks for the rest of a file that was cut off.
QString buildCodeContinuationPrompt(const QString& appName, const QString& stackName, const QString& path,
                                    const QString& code);

/// Asks for the file without these errors. The related files are texts by their paths.
QString buildErrorFixPrompt(const QString& path, const QString& text, const QStringList& errors,
                            const QMap<QString, QString>& relatedFiles);
} // namespace PromptBuilder
