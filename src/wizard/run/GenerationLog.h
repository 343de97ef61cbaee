#pragma once

#include "ai/models/ModelChoices.h"
#include "codegen/request/CodeGenerationRequest.h"

#include <QDateTime>
#include <QPointer>
#include <QWidget>

/// What a run's log says, and the file it can be saved to.
namespace GenerationLog {
QString header(const CodeGenerationRequest& request, const ModelChoice& model, const QDateTime& time);

/// The model's name in the header: "Ollama (Local) (llama3.2)".
QString providerDisplayName(const ModelChoice& model);
/// The name of a model that the user has switched to: "Ollama (llama3.2)".
QString getModelDisplayName(const ModelChoice& model);

/// The file name for a log: "MyApp_2_generation_log.txt" for "My App-2".
QString suggestedFileName(QString appName);
/// Asks where to save the text, saves it, and tells the user whether that worked. The parent may be null.
Task<> saveLogToFile(QString text, QString appName, QPointer<QWidget> parent);
} // namespace GenerationLog
