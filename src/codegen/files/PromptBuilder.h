#pragma once

#include "codegen/design/ProjectDesign.h"
#include "codegen/files/plan/PlannedFile.h"

#include <QMap>

/// Prompts that all stacks share.
namespace PromptBuilder {
/// Asks for the data model of a backend, or the detailed requirements of another app. Scripts have their own prompts.
QString buildRequirementsExpansionPrompt(const CodeGenerationRequest& request);

/// Asks for one file of an app. `modelContext` describes the design, and `guidance` has the stack's rules, if any.
QString buildSingleFilePrompt(const ProjectDesign& design, const QString& framework, const QString& path,
                              const QList<PlannedFile>& plan, const QString& modelContext, const QString& guidance);

/// Turns a prompt for a file, or for its specification, into one for a change to the earlier text. The earlier requests
/// have facts that the text may lack, such as the names of all columns in a table.
QString buildChangePrompt(const QString& prompt, const QStringList& earlierRequests, const QString& path,
                          const QString& text, bool isFile = true);
/// Adds the files from earlier requests, if there are any, to a prompt for a file list.
QString buildFileListPrompt(const QString& prompt, const QStringList& earlier);

/// Asks for the rest of a file that was cut off.
QString buildCodeContinuationPrompt(const QString& appName, const QString& stackName, const QString& path,
                                    const QString& code);

/// Asks for the file with these errors fixed. `relatedFiles` has their contents by path.
QString buildErrorFixPrompt(const QString& path, const QString& text, const QStringList& errors,
                            const QMap<QString, QString>& relatedFiles);
} // namespace PromptBuilder
