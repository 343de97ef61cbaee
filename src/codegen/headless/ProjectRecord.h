#pragma once

#include "codegen/GenerationRun.h"

#include <QDir>
#include <QJsonObject>

/// What a project's `result.json` tells the next job in its folder.
class ProjectRecord
{
public:
    /// The file may not exist yet, or may be somebody else's.
    explicit ProjectRecord(const QString& folder);

    /// Adds the settings of the project's earlier jobs, unless this one has its own. Throws a GenerationJobError if the
    /// project doesn't exist and the job doesn't name it.
    QJsonObject withSettings(QJsonObject job) const;
    /// Whether the project was last generated with the settings of this job.
    bool hasSettings(const QJsonObject& job) const;
    /// Adds what earlier runs created to the request and the run.
    void applyTo(CodeGenerationRequest& request, GenerationRun& run) const;
    /// Writes the `result` of a run, along with what the next one has to know.
    void write(QJsonObject result, const QJsonObject& job, const GenerationRun& run) const;

private:
    const QDir m_folder;
    const QString m_path;
    const QJsonObject m_earlier; ///< empty without an earlier run
};
