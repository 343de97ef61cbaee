#pragma once

#include <QString>

/// Keeps other runs out of a project's folder. The system releases the lock when the process ends, even if it's killed.
class ProjectLock
{
public:
    /// Creates the folder if it doesn't exist. Throws a GenerationJobError if another run has the lock.
    explicit ProjectLock(const QString& folder);
    ~ProjectLock();
    Q_DISABLE_COPY_MOVE(ProjectLock)

private:
    const int m_folder;
};
