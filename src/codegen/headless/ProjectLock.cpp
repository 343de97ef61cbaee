#include "codegen/headless/ProjectLock.h"

#include "codegen/headless/GenerationJob.h"

#include <cerrno>
#include <fcntl.h>
#include <QDir>
#include <sys/file.h>
#include <unistd.h>

namespace {
int openedFolder(const QString& path)
{
    QDir().mkpath(path);
    return open(QFile::encodeName(path).constData(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
}
} // namespace

/// Locks the folder itself, so that no file has to be added to the project. Other errors don't matter here: some
/// network drives have no locks, and if the folder can't be opened, the run says so when it writes its first file.
ProjectLock::ProjectLock(const QString& folder) : m_folder(openedFolder(folder))
{
    if (flock(m_folder, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK)
        return;
    close(m_folder);
    throw GenerationJobError(qtTrId("codeGen.job.alreadyRunning").arg(folder));
}

ProjectLock::~ProjectLock()
{
    close(m_folder);
}
