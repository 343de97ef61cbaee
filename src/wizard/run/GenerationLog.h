#pragma once

#include "ai/models/ModelChoices.h"
#include "codegen/request/CodeGenerationRequest.h"

#include <QDateTime>
#include <QPointer>
#include <QWidget>

/// The words of a run's log, and its file.
namespace GenerationLog {
QString header(const CodeGenerationRequest& request, const ModelChoice& model, const QDateTime& time);

/// For the header: "Ollama (Local) (llama3.2)".
QString providerDisplayName(const ModelChoice& model);
/// For a model that the user has switched to: "Ollama (llama3.2)".
QString getModelDisplayName(const ModelChoice& model);

/// "MyApp_2_generation_log.txt" for "My App-2".
QString suggestedFileName(QString appName);
/// Asks where, writes the text there and tells how that went. The parent may be null.
Task<> saveLogToFile(QString text, QString appName, QPointer<QWidget> parent);
} // namespace GenerationLog
