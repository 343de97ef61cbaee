#pragma once

#include "codegen/GenerationRun.h"

#include <QDir>
#include <QJsonObject>

/// What a project's result.json tells the next job in its folder.
class ProjectRecord
{
public:
    /// There may be no such file yet, or somebody else's.
    explicit ProjectRecord(const QString& folder);

    /// With the settings of the jobs that have made the project, where neither this one nor its order says others.
    /// Throws a GenerationJobError for a project of an earlier version, which has none.
    QJsonObject withSettings(QJsonObject job) const;
    /// Tells a request for the project, and its run, what earlier ones have made of it.
    void tell(CodeGenerationRequest& request, GenerationRun& run) const;
    /// Writes the `result` of a run, with what the next one has to know.
    void write(QJsonObject result, const QJsonObject& job, const GenerationRun& run) const;

private:
    const QDir m_folder;
    const QString m_path;
    const QJsonObject m_earlier; ///< empty without an earlier run
};
